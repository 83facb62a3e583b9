/*
 * Checks the life of nodes and components: the order of their hooks, deferred and immediate
 * destruction, look-ups, transforms and scene unloading. Probes append an entry to a shared diary
 * for each hook, so one string shows the order across several nodes. `Diary()` hands out the text
 * and empties it, so a check covers just what happened since the last call. Actions attached to a
 * probe change the tree from within a hook, where the engine is still walking through it.
 */
#include "engine/frame/frame_loop.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_event.h"
#include "engine/scene/scene_manager.h"
#include "tests/engine/engine_fixture.h"
#include "tests/support/log_capture.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct IMarked {
    virtual ~IMarked() = default;
};

/// Records the calls of its lifecycle functions, such as `OnStart`, in `diary`. A test can add an action that runs
/// during such a call.
class Probe : public Component, public IMarked {
public:
    explicit Probe(std::string& diary) : diary(diary) {}

    Dictionary<std::string, std::function<void()>> actions;
    SceneEvent<> onPoked{this};

private:
    void OnCreate() override { Note("create"); }
    void OnEnable() override { Note("enable"); }
    void OnStart() override { Note("start"); }
    void OnFixedUpdate() override { Note("fixed"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisable() override { Note("disable"); }
    void OnDestroy() override { Note("destroy"); }
    void OnPauseChanged(bool paused) override { Note(paused ? "pause" : "resume"); }
    void OnApplicationQuit() override { Note("quit"); }

    // Writes the entry before it runs the action, so the entry stands even if the action throws.
    // The action is held in a local variable and thus stays valid while it destroys this very
    // probe.
    void Note(const std::string& hook) {
        diary += Name() + "." + hook + " ";
        if (const auto action = actions.Get(hook))
            action();
    }

    std::string& diary;
};

class SceneTest : public EngineTest {
protected:
    // While a is inactive, components can be added to it and to its child b without any hook
    // running, until a test activates a.
    SceneTest() { a->SetActive(false); }

    std::string Diary() { return TrimEnd(std::exchange(diary, {})); }

    std::string diary;
    Handle<SceneNode> a = SceneNode::Create("a");
    Handle<SceneNode> b = SceneNode::Create("b", a);
};

TEST_F(SceneTest, WhatIsGoneIsPassedOverWhenOthersAreActivatedTogether) {
    const Handle<SceneNode> gone = SceneNode::Create("gone");
    // The handle now refers to a destroyed node, and the call below has to skip it and still
    // activate a.
    gone->DestroyImmediately();
    SceneNode::ActivateTogether({gone, a});
    EXPECT_TRUE(a->IsActiveInHierarchy());
}

TEST_F(SceneTest, HooksRunInOrder) {
    const Handle<Probe> child = b->AddComponent<Probe>(diary);
    a->AddComponent<Probe>(diary);
    RunFrames();
    EXPECT_EQ(Diary(), "");

    a->SetActive(true);
    // The parent comes first although the child's probe was added earlier. `OnStart` is missing
    // here because it waits for the next frame.
    EXPECT_EQ(Diary(), "a.create a.enable b.create b.enable");
    RunFrames();
    EXPECT_EQ(Diary(), "a.start b.start a.fixed b.fixed a.update b.update a.late b.late");

    child->SetEnabled(false);
    child->SetEnabled(true);
    FrameLoop::SetPaused(true);
    // `Destroy` only marks the tree. The next frame still runs its updates and then destroys it,
    // with all disable hooks before the first destroy hook.
    a->Destroy();
    EXPECT_EQ(Diary(), "b.disable b.enable a.pause b.pause");
    FrameLoop::RunFrame();
    EXPECT_EQ(Diary(), "a.update b.update a.late b.late a.disable b.disable a.destroy b.destroy");
    EXPECT_FALSE(a || b || child);
}

TEST_F(SceneTest, BeneathAStillNodeOnlyWhatIsNewTakesAStep) {
    b->AddComponent<Probe>(diary);
    a->SetActive(true);
    RunFrames(3);
    a->SetStill(true);
    Diary();
    RunFrames(3);
    EXPECT_EQ(Diary(), "");
    SceneNode::Create("c", a)->AddComponent<Probe>(diary);
    RunFrames(3);
    const std::string steps = Diary();
    EXPECT_THAT(steps, HasSubstr("c.update"));
    // The first and the last occurrence are the same, so the new node was updated exactly once in
    // three frames.
    EXPECT_EQ(steps.find("c.update"), steps.rfind("c.update"));
    // Moving b out from under the still node makes it update again.
    b->SetParent(nullptr);
    RunFrames();
    EXPECT_THAT(Diary(), HasSubstr("b.update b.late"));
}

TEST_F(SceneTest, AHookMayThrowOrUndoWhatCausedIt) {
    LogCapture log;
    const Handle<Probe> parent = a->AddComponent<Probe>(diary);
    b->AddComponent<Probe>(diary);
    // Deactivating a within its own create hook must stop the activation: neither a's enable hook
    // nor any hook of b may follow.
    parent->actions["create"] = [&] { a->SetActive(false); };
    a->SetActive(true);
    EXPECT_EQ(Diary(), "a.create");

    parent->actions["enable"] = [] { throw Error("broken"); };
    // Destroys the tree in the middle of the update phase, so b gets no update and neither node a
    // late update. The error thrown by the enable hook before that is only logged, and b is still
    // enabled.
    parent->actions["update"] = [&] { a->DestroyImmediately(); };
    a->SetActive(true);
    EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("broken [Probe on a]")));
    FrameLoop::RunFrame();
    EXPECT_EQ(Diary(), "a.enable b.create b.enable a.start b.start a.update a.disable b.disable a.destroy b.destroy");
}

TEST_F(SceneTest, DestructionBreaksCyclesThroughEvents) {
    const int64_t before = Object::LiveCount();
    const Handle<SceneNode> node = SceneNode::Create("node", a);
    const Handle<Probe> probe = node->AddComponent<Probe>(diary);
    // The event belongs to the probe and its listener holds a strong reference to the probe, so
    // the two keep each other alive. Destruction has to drop the listener, or the live count would
    // stay higher than before.
    probe->onPoked.Add([self = probe.Lock()] {});
    node->Destroy();
    RunFrames();
    EXPECT_EQ(Diary(), "");
    EXPECT_EQ(Object::LiveCount(), before);
}

TEST_F(SceneTest, LookUpsFindInterfacesAndSkipInactiveNodes) {
    const Handle<Probe> parent = a->AddComponent<Probe>(diary);
    const Handle<Probe> child = b->AddComponent<Probe>(diary);
    EXPECT_FALSE(SceneManager::FindComponent<IMarked>());
    EXPECT_EQ(SceneManager::FindComponent<IMarked>(Inactive::Include), parent);

    a->SetActive(true);
    b->SetActive(false);
    // Asking a node directly finds its component even while the node is inactive. The search
    // through the parents passes over the inactive b and ends at a.
    EXPECT_EQ(b->GetComponent<IMarked>(), child);
    EXPECT_EQ(b->GetComponentInParent<Probe>(), parent);
    EXPECT_THAT(a->GetComponentsInChildren<Probe>(), ElementsAre(parent));
    EXPECT_THAT(a->GetComponentsInChildren<Probe>(Inactive::Include), ElementsAre(parent, child));
    // A node cannot become the child of its own descendant, as that would close a loop in the
    // tree.
    EXPECT_THROW(a->SetParent(b), InvalidOperationError);
}

TEST_F(SceneTest, TransformsComposeAndSurviveReparenting) {
    const auto isNear = [](Vector3 actual, Vector3 expected) { return Vector3::Distance(actual, expected) < 1e-3f; };
    b->SetLocalPosition({0, 0, 1});
    EXPECT_EQ(b->Position(), (Vector3{0, 0, 1}));
    a->SetLocalPosition({10, 0, 0});
    a->SetLocalEulerAngles({0, 90, 0});
    a->SetLocalScale({2, 2, 2});
    // The scale turns (0, 0, 1) into (0, 0, 2), the rotation by 90 degrees about y makes that (2,
    // 0, 0), and the position adds 10.
    EXPECT_PRED2(isNear, b->Position(), (Vector3{12, 0, 0}));
    EXPECT_PRED2(isNear, b->InverseTransformPoint({14, 0, 0}), (Vector3{0, 0, 1}));

    // The world transform must survive the loss of the parent: b takes over the scale of 2 and the
    // rotation, so the same local point still lands at 14.
    b->SetParent(nullptr);
    EXPECT_PRED2(isNear, b->TransformPoint({0, 0, 1}), (Vector3{14, 0, 0}));
    // At 90 degrees about x, the turns about y and z have the same axis, so many pairs describe
    // one rotation. The conversion must choose the one with z at 0.
    for (const Vector3 angles : {Vector3{30, 200, 310}, Vector3{90, 45, 0}})
        EXPECT_PRED2(isNear, Quaternion::Euler(angles).EulerAngles(), angles);
    EXPECT_PRED2(isNear, Quaternion::LookRotation({0, -1, 1}).EulerAngles(), (Vector3{45, 0, 0}));
}

TEST_F(SceneTest, SurvivorsOutliveTheirSceneAndHearTheQuit) {
    a->SetActive(true);
    b->AddComponent<Probe>(diary)->SetEnabled(false);
    b->SurviveSceneLoads();
    const Ref<Task> unload = SceneManager::UnloadScene(a->GetScene());
    // Unloading takes effect in a later frame, so a still exists right after the call.
    EXPECT_TRUE(a);
    RunFrames();
    EXPECT_TRUE(unload->Succeeded() && !a && b);
    FrameLoop::Quit();
    // A disabled component hears of the quit too, and its disable hook does not run a second time
    // before destruction.
    EXPECT_EQ(Diary(), "b.create b.enable b.disable b.quit b.destroy");
}

TEST_F(SceneTest, ANodeMovedOutOfADyingTreeLivesOrDiesWhole) {
    const Handle<SceneNode> c = SceneNode::Create("c", b);
    const Handle<Probe> early = a->AddComponent<Probe>(diary);
    const Handle<Probe> late = c->AddComponent<Probe>(diary);
    const Handle<SceneNode> saved = SceneNode::Create("saved", a);
    const Handle<Probe> survivor = saved->AddComponent<Probe>(diary);
    a->SetActive(true);
    // The hook of a runs before the destruction has reached `saved`, so moving that node out
    // rescues it with its component. When the hook of c runs, its parent b is already being
    // destroyed, and moving b out comes too late.
    early->actions.Set("destroy", [&] { saved->SetParent(nullptr); });
    late->actions.Set("destroy", [&] { b->SetParent(nullptr); });
    a->DestroyImmediately();
    EXPECT_TRUE(saved && survivor);
    EXPECT_FALSE(b || c || late);
}

TEST_F(SceneTest, ANodeMovedIntoATreeThatIsBeingDestroyedHearsOfItsEnd) {
    const Handle<SceneNode> lent = SceneNode::Create("lent");
    lent->AddComponent<Probe>(diary);
    // `lent` joins the tree after the disable phase of a. It must still get its own disable hook
    // before its destroy hook.
    a->AddComponent<Probe>(diary)->actions["destroy"] = [&] { lent->SetParent(a); };
    a->SetActive(true);
    Diary();

    a->DestroyImmediately();
    EXPECT_EQ(Diary(), "a.disable a.destroy lent.disable lent.destroy");
}

} // namespace
} // namespace Engine
