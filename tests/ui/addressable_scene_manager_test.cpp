/*
 * Takes a scene manager through whole scene changes and checks the states it reports, the order of
 * its calls and what is left running. The fixture writes small scene files and gives the manager a
 * Curtain. Go sends one request and lets some frames pass, so a test can look at a change halfway
 * or at its end. Directors, which come out of the scene files, and the Curtain write to one shared
 * list, which shows how their calls interleave.
 */
#include "engine/data/type_registry.h"
#include "tests/support/log_capture.h"
#include "tests/ui/view_fixture.h"
#include "ui/scenes/addressable_scene_manager.h"

namespace Nuvo {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using enum SceneState;

// Global because a Director is built from scene data and cannot be handed a reference by the test.
// It outlives a test, so the fixture empties it at the start of the next.
std::vector<std::string> calls;

class Director final : public Component, public IAddressableSceneController {
public:
    // The next Director that prepares takes this handle and leaves null behind, so one assignment
    // delays one scene and later scenes are not held up.
    static inline Ref<IOperationHandle> preparation;

private:
    Ref<IOperationHandle> PrepBeforePresent(const ListRef&) override {
        Note("prep");
        return std::exchange(preparation, nullptr);
    }
    Ref<IOperationHandle> CleanupAfterDismiss() override {
        Note("cleanup");
        return nullptr;
    }
    void OnWillPresent() override { Note("will present"); }
    void OnDidPresent() override { Note("did present"); }
    void OnWillDismiss() override { Note("will dismiss"); }
    void OnDidDismiss() override { Note("did dismiss"); }
    // A scene that already runs agrees to be loaded again when the request carries arguments, and
    // declines when it carries none.
    bool ShouldReloadScene(const ListRef& args) override { return !args.IsEmpty(); }

    void Note(const std::string& call) { calls.push_back(Name() + " " + call); }
};

struct Curtain final : Object, ISceneTransitionController, IScenePersistenceDelegate {
    bool DoesSupportActiveTransition() const override { return false; }
    Ref<Task> PrepActiveTransition() override { return Task::Completed(); }
    Ref<Task> PlayActiveTransition() override { return Task::Completed(); }
    Ref<Task> PlayDismiss() override { return Play("close"); }
    Ref<Task> PlayPresent() override { return Play("open"); }
    void UpdateTransitionText(const std::string& text, const std::vector<std::string>&) override {
        texts.push_back(text);
    }
    void UpdateTransitionProgress(float progress) override { bar.push_back(progress); }
    bool ShouldPersistScene(const AddressableSceneItem&) override { return true; }

    // Notes the call when the transition starts, not when its task is done, so the list gives the
    // order of the starts.
    static Ref<Task> Play(const char* call) {
        calls.emplace_back(call);
        return Addressables::Initialize();
    }

    std::vector<std::string> texts;
    std::vector<float> bar;
};

class AddressableSceneManagerTest : public ViewTest {
protected:
    AddressableSceneManagerTest() {
        calls.clear();
        TypeRegistry::Instance().Add<Director>("SceneDirector");
        // The item of "void" is written but its scene is not. Its request therefore gets past the
        // item and fails at the scene, while a name such as "unknown" fails at the item.
        for (const std::string name : {"farm", "town", "void"}) {
            WriteData("settings/items/" + name + ".xml",
                      "<AddressableSceneItem scene='Places/" + name +
                          "'><sequences><Set loadingText='Walking'/></sequences></AddressableSceneItem>");
            if (name != "void")
                WriteData("scenes/places/" + name + ".xml",
                          "<Scene name='" + name + "'><Node name='" + name +
                              "' tag='SceneLoadingController'><SceneDirector/></Node></Scene>");
        }
        scenes = SceneNode::Create("Scenes")->AddComponent<AddressableSceneManager>();
        scenes->transitionController = curtain;
    }

    // The request is returned after the given number of frames whether or not it is finished. One
    // frame leaves a change under way; the tests count on ten to bring it to its end or to the
    // point where it is held up.
    Ref<SceneLoadingHandle> Go(const std::string& name, int frames = 10, const ListRef& args = {}) {
        const auto onError = [this](Ref<SceneLoadingHandle>) { ++errors; };
        const auto request = New<SceneLoadingHandle>(nullptr, nullptr, nullptr, onError, args);
        scenes->PresentScene("Items/" + name, request);
        RunFrames(frames);
        return request;
    }

    SceneState StateOf(const char* name) { return scenes->observableLoadingStates.At(name); }

    Ref<Curtain> curtain = New<Curtain>();
    Handle<AddressableSceneManager> scenes;
    LogCapture log;
    int errors = 0;
};

TEST_F(AddressableSceneManagerTest, ChangesScenesBehindTheTransitionScreen) {
    std::vector<SceneState> states;
    // Observed before the first request, or the early states of the farm would be missed.
    scenes->observableLoadingStates.ObserveKey("farm", [&](SceneState, SceneState now) { states.push_back(now); });
    Go("farm");
    EXPECT_THAT(curtain->bar, ElementsAre(0.1f, 0.25f));
    EXPECT_THAT(curtain->texts, Contains("Walking"));

    EXPECT_EQ(Go("town")->loadingState, LOADED);
    // The old scene is dismissed and cleaned up before the new one prepares. The curtain opens
    // between "will present" and "did present", and closes between "will dismiss" and "did
    // dismiss".
    EXPECT_THAT(calls, ElementsAre("farm prep", "farm will present", "open", "farm did present", "farm will dismiss",
                                   "close", "farm did dismiss", "farm cleanup", "town prep", "town will present",
                                   "open", "town did present"));
    EXPECT_THAT(states, ElementsAre(DOWNLOADING, LOADING, PREPPING, TRANSITIONING_VISIBLE, LOADED, WAITING_ON_UNLOAD,
                                    TRANSITIONING_COVERED, DISABLED, CLEANING, UNLOADING, UNLOADED));
    EXPECT_FALSE(SceneManager::GetSceneByName("farm"));
    EXPECT_EQ(SceneManager::ActiveScene().Name(), "town");
}

TEST_F(AddressableSceneManagerTest, APersistedSceneIsPutAsideAndComesBackAsItWas) {
    // With this delegate the farm stops at DISABLED and does not go on to CLEANING, UNLOADING and
    // UNLOADED.
    scenes->scenePersistenceDelegate = curtain;
    Go("farm");
    const auto director = scenes->GetActiveSceneController("farm");
    const Handle<SceneNode> root = SceneManager::ActiveScene().Roots().front();
    // Inactive before its scene is put aside, so it must still be inactive afterwards. Bringing a
    // scene back by activating every node would fail here.
    const Handle<SceneNode> hidden = SceneNode::Create("Hidden");
    hidden->SetActive(false);
    Go("town");
    EXPECT_EQ(StateOf("farm"), DISABLED);
    EXPECT_FALSE(root->IsActiveInHierarchy());
    Go("farm");
    // The first operand matters: two null controllers would also compare equal.
    EXPECT_TRUE(director && scenes->GetActiveSceneController("farm") == director);
    EXPECT_TRUE(root->IsActiveInHierarchy());
    EXPECT_FALSE(hidden->IsActiveInHierarchy());
}

TEST_F(AddressableSceneManagerTest, RefusesWhileBusyAndReloadsOnlyWhenTheSceneAgrees) {
    // A handle with no operation in it stays pending, which holds the farm in PREPPING until the
    // test gives it one.
    const auto preparation = New<OperationHandle>();
    Director::preparation = preparation;
    EXPECT_EQ(Go("farm")->loadingState, PREPPING);
    EXPECT_EQ(Go("town")->loadingState, FAILURE);

    // This load fails, but it does end the preparation, and the farm then runs all the same.
    preparation->SetHandle(Addressables::Load<SceneNode>("Nowhere"));
    EXPECT_EQ(Go("farm")->loadingState, FAILURE);
    EXPECT_TRUE(scenes->IsSceneRunning("farm"));
    EXPECT_EQ(Go("farm")->loadingState, FAILURE);
    EXPECT_EQ(Go("farm", 10, {"again"})->loadingState, LOADED);
    // One error for the town while the farm was preparing, and two for the farm requests without
    // arguments. The request with "again" adds none.
    EXPECT_EQ(errors, 3);
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("loading of another scene already in progress.")));
}

TEST_F(AddressableSceneManagerTest, TheLastRequestWinsOverADownload) {
    // After one frame the farm is still on its way and can be replaced. Once a scene is in
    // PREPPING, another request is refused instead.
    Go("farm", 1);
    Go("town");
    EXPECT_TRUE(scenes->IsSceneRunning("town"));
    EXPECT_FALSE(SceneManager::GetSceneByName("farm"));
    EXPECT_EQ(Go("farm")->loadingState, LOADED);
}

TEST_F(AddressableSceneManagerTest, AFailureEndsInErrorAndMayBeRetried) {
    EXPECT_THAT(Go("unknown")->errorMessage, HasSubstr("Failed to load navigation target: Items/unknown"));
    // The second attempt must give the same message as the first. If the failed scene still
    // counted as busy, it would be refused with another one.
    for (int attempt = 0; attempt < 2; ++attempt)
        EXPECT_THAT(Go("void")->errorMessage, HasSubstr("Failed to load scene: Places/void"));
    EXPECT_EQ(StateOf("void"), ERROR);
    EXPECT_EQ(errors, 3);

    Go("farm");
    const auto request = Go("town", 1);
    // Takes the farm away behind the manager's back while the change to the town is under way. The
    // farm ends in ERROR, yet the town must still load.
    SceneManager::UnloadScene(SceneManager::GetSceneByName("farm"));
    RunFrames(10);
    EXPECT_EQ(StateOf("farm"), ERROR);
    EXPECT_EQ(request->loadingState, LOADED);
    log.TakeErrors();
}

} // namespace
} // namespace Nuvo
