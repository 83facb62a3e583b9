/*
 * Plays the passage between scenes as a player meets it: the loading screen, failed loads, visits,
 * preloading, overlay cameras and the music. A test that needs data of its own writes it before
 * `Boot`, which loads the persistent scene; `Arrive` then gives a start or a transition the time
 * to end. The home and the realm can be small scenes made for these tests, whose controller leaves
 * its first argument in a static field. The shown texts, the log and the server calls tell how a
 * transition went.
 */
#include "engine/assets/assets.h"
#include "engine/camera/camera.h"
#include "engine/controls/slider.h"
#include "engine/data/type_registry.h"
#include "engine/sound/sound_engine.h"
#include "game/common/scenes/background_audio_state_controller.h"
#include "game/common/scenes/loading_controller.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/stores/preference_store.h"
#include "game/home/records/home_scene_transition_type.h"
#include "tests/journeys/journey_fixture.h"
#include "tests/journeys/recording_browser.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr const char* downloadReport = "game/tutorial/set_first_download/";

// `Boot` fills `{0}` with the `<views>` element, or with nothing. The text goes through `Format`,
// so a literal brace added here would have to be doubled.
constexpr const char* quietPersistentScene = R"(<Scene name="Persistent">
  <Include id="interface" address="Common/Interface"/>
  <Node>
    <Canvas/><CanvasScaler/>
    <Include id="loading" address="Core/LoadingScreen"/><Include id="notice" address="Startup/Notice"/>
  </Node>
  <Node>
    <PersistentSceneController camera="@interface" noticeController="@notice" loadingController="@loading"
        loadingDisplaySetting="LoadingDisplaySetting" failedDownloadNoticeAction="Restart">{0}</PersistentSceneController>
    <PersistentReferenceSingleton uiCamera="@interface"/>
    <BackgroundAudioStateController/><TimerTrackingController/><TutorialController/>
  </Node>
</Scene>)";

/// A scene controller that records the first argument with which its scene was last presented. The scene can be
/// presented again while it is shown.
struct RecordingScene : Component, IAddressableSceneController {
    // Static because the scene is built from XML and the tests hold no pointer to its controller.
    // Home and realm share the field, so it tells about whichever was presented last.
    static inline Value firstArgument;

    Ref<IOperationHandle> PrepBeforePresent(const ListRef& args) override {
        firstArgument = args.Get(0);
        return nullptr;
    }
    void OnWillPresent() override {}
    void OnDidPresent() override {}
    void OnWillDismiss() override {}
    void OnDidDismiss() override {}
    Ref<IOperationHandle> CleanupAfterDismiss() override { return nullptr; }
    bool ShouldReloadScene(const ListRef&) override { return true; }
};

class SceneJourney : public GameTest {
protected:
    /// Does nothing, so that a test can write its data before `Boot` sets up the game.
    void SetUp() override {}

    static SceneTransitionController& Transitions() { return SceneTransitionController::Instance(); }
    static float Bar() { return JourneyDriver::Find("Loading Bar").GetComponent<Slider>()->GetValue(); }

    /// Loads a persistent scene, as at the end of the login. It has fewer components than the shipped one, so it makes
    /// fewer calls.
    void Boot(std::string_view views = "") {
        WriteData("scenes/persistent.xml",
                  Format(quietPersistentScene, views.empty() ? "" : Format("<views>{0}</views>", views)));
        WriteData("views/bar.xml", R"(<View><Text text="Bar"/></View>)");
        // The type has to be registered, and the files written, before the game loads a scene that
        // names `<RecordingScene/>`.
        TypeRegistry::Instance().Add<RecordingScene>();
        WriteRecordingScene("Home");
        GameTest::SetUp();
        Assets::Instantiate("Core/SceneTransitions");
        Transitions().Node().AddComponent<AudioController>();
        Transitions().Node().AddComponent<BackgroundAudioController>();
        // This ends before the home is reached. The loading screen still covers the last stage,
        // until `Arrive` lets time pass.
        Await(Transitions().LoadPersistentScene());
    }

    void WriteRecordingScene(const std::string& name) {
        WriteData(Format("scenes/{0}.xml", name), Format(R"(<Scene name="{0}" address="Core/Scenes/{0}/{0}">
            <Node tag="SceneLoadingController"><RecordingScene/></Node></Scene>)",
                                                         name));
    }

    void BootIntoRecordingScenes() {
        WriteRecordingScene("Realm");
        Boot();
        Arrive();
        TakeCall(downloadReport).Answer();
    }

    // Long enough for a start or a transition to end, but not for the retries of a home that fails
    // to load, which wait longer each time.
    void Arrive() { RunSeconds(1.5); }

    JourneyDriver player{[this](double seconds) { RunSeconds(seconds); }};
    RecordingBrowser browser;
};

TEST_F(SceneJourney, TheLoadingScreenCoversTheLastStageAndOpensOnTheHome) {
    Boot();
    EXPECT_TRUE(player.Sees("[5/5] Going Home..."));
    EXPECT_TRUE(player.Sees("A Place Of Your Own")) << "a player without an avatar is told the story";
    EXPECT_TRUE(player.CanTap("Community"));
    EXPECT_NEAR(Bar(), 0.55f, 1e-5);

    Arrive();
    EXPECT_TRUE(Transitions().IsHomeSceneRunning());
    EXPECT_FALSE(player.CanTap("Community"));
    ExpectCall(downloadReport, {{"finished", true}}).Answer();

    // After the game has started, the loading screen no longer shows the stages of the login. It shows the text that it
    // is given, and a progress of 0.4 fills about 40 % of the bar.
    Transitions().PlayDismiss();
    Transitions().UpdateTransitionText("Heading Out... {0}/{1}", {"1", "2"});
    Transitions().UpdateTransitionProgress(0.4f);
    player.SaveScreenshot("loading");
    EXPECT_TRUE(player.Sees("Heading Out... 1/2"));
    EXPECT_FALSE(player.Sees("A Place Of Your Own"));
    EXPECT_TRUE(player.CanTap("Community"));
    EXPECT_FLOAT_EQ(Bar(), 0.4f);

    Transitions().UpdateTransitionProgress(0.8f);
    // The bar stops just short of a progress of 0.8 and covers the rest slowly. Three seconds
    // later it has passed 0.79 but not reached 0.8.
    EXPECT_FLOAT_EQ(Bar(), 0.79f);
    RunSeconds(3);
    EXPECT_THAT(Bar(), testing::AllOf(testing::Gt(0.79f), testing::Lt(0.8f))) << "it creeps";
}

TEST_F(SceneJourney, AHomeThatFailsToLoadIsRetriedEverMoreSlowlyBehindACountdown) {
    WriteData("settings/home.xml", R"(<AddressableSceneItem address="Core/Scenes/Home/HomeSceneItem" scene="Gone"/>)");
    Boot();
    RunSeconds(0.5);
    // The wait doubles after each failure: 1, 2, 4 and 8 seconds, 15 in all. The next one, 16, is
    // only looked for in the log.
    for (const int delay : {1, 2, 4, 8}) {
        EXPECT_THAT(player.ShownTexts(), Contains(testing::EndsWith(Format("\nRetrying In {0}...", delay))));
        RunSeconds(delay);
        // Gives the attempt a few frames to fail, and the next countdown time to appear, before
        // its text is read.
        RunFrames(6);
    }
    player.SaveScreenshot("loading_retry");
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("Retrying in 16 s")));
    EXPECT_THAT(UntakenCalls(), testing::Not(Contains(downloadReport)));
}

TEST_F(SceneJourney, TheHomeFollowsTheFirstViews) {
    Boot(R"(<Pair view="Bar" layer="top_hud"/><Pair view="Bar" layer="bottom_hud"/>)");
    Arrive();
    EXPECT_TRUE(player.Sees("Bar"));
    EXPECT_TRUE(Transitions().IsHomeSceneRunning());
}

TEST_F(SceneJourney, AFirstViewThatIsMissingLeavesOnlyARestart) {
    Boot(R"(<Pair view="Bar" layer="top_hud"/><Pair view="Gone" layer="bottom_hud"/>)");
    Arrive();
    EXPECT_FALSE(log.TakeErrors().empty());
    EXPECT_FALSE(Transitions().IsHomeSceneRunning());
    EXPECT_TRUE(player.CanTap("Restart"));
    EXPECT_FALSE(player.Sees("Continue"));
}

// The boot succeeds because only the realm's settings name a scene without a file. The failure
// comes once the player leaves the home, and with no old scene to go back to, a restart is
// offered.
TEST_F(SceneJourney, ASceneThatIsMissingWhenTheOldOneHasGoneLeavesARestart) {
    WriteData("settings/realm.xml",
              R"(<AddressableSceneItem address="Core/Scenes/Realm/RealmSceneItem" scene="Gone"/>)");
    Boot();
    Arrive();
    Transitions().TransitionToRealm();
    Arrive();
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("Failed to load scene: Gone")));
    EXPECT_TRUE(player.CanTap("Restart"));
}

TEST_F(SceneJourney, AVisitEndsWhereItBeganAndTheRealmStaysLoaded) {
    BootIntoRecordingScenes();
    const auto visit = [&] {
        Transitions().TransitionToHomeSite(nullptr);
        Arrive();
        EXPECT_EQ(RecordingScene::firstArgument, Value(HomeSceneTransitionType::ToNeighbour));
        // Holds in the second visit too, when the realm is still loaded: it isn't handed out while
        // the player is away.
        EXPECT_FALSE(Transitions().GetRealmSceneController());
        Transitions().TransitionToScene("Castle");
        EXPECT_THAT(log.TakeErrors(), ElementsAre(HasSubstr("Transitioning to undefined scene: Castle")));
        Transitions().TransitionFromHomeSite();
        Arrive();
    };
    visit();
    EXPECT_EQ(RecordingScene::firstArgument, Value(HomeSceneTransitionType::FromNeighbour));

    Transitions().TransitionToRealm();
    Arrive();
    EXPECT_FALSE(SceneManager::GetSceneByName("Home"));
    const Handle<IAddressableSceneController> realm = Transitions().GetRealmSceneController();
    visit();
    EXPECT_EQ(Transitions().GetActiveScene({"HomeSceneItem", "RealmSceneItem"}), "RealmSceneItem");
    // The handle turns false when its controller is destroyed. Testing it as well keeps two empty
    // handles from passing as the same realm.
    EXPECT_TRUE(realm && Transitions().GetRealmSceneController() == realm);

    // With this setting, leaving the realm destroys it, which the visit before did not.
    Receive(R"({"device_config": {"unload_scenes": true}})");
    Transitions().TransitionToHome();
    Arrive();
    EXPECT_FALSE(realm);
}

TEST_F(SceneJourney, TheRealmIsPreloadedOnceAndEachFileOnce) {
    WriteData("settings/realm.xml", R"(<AddressableSceneItem address="Core/Scenes/Realm/RealmSceneItem"
        allowPreload="true" requiredGroups="map, Tree"/>)");
    WriteData("views/tree.xml", R"(<Node labels="map"/>)");
    WriteData("views/rock.xml", R"(<Node labels="map"/>)");
    Boot();
    Arrive();
    Transitions().PreloadSceneItemAssets("RealmSceneItem");
    Arrive();
    // The group `map` holds both files and `Tree` names one of them again, which makes three
    // matches but two messages. The second request, made after the realm was already preloaded,
    // adds none.
    EXPECT_THAT(log.TakeMessages(), Contains(HasSubstr(" preloaded")).Times(2));
}

TEST_F(SceneJourney, OverlayCamerasAreStackedByPriorityAndEachOnce) {
    Boot();
    const Handle<Camera> first = SceneNode::Create("First")->AddComponent<Camera>();
    const Handle<Camera> second = SceneNode::Create("Second")->AddComponent<Camera>();
    const Camera& interface = *PersistentReferenceSingleton::Instance().uiCamera;
    // A lower priority comes first in the stack: 5 before 9.
    Transitions().RegisterOverlayCameras({{first, 9}, {second, 5}});
    EXPECT_THAT(interface.Stack(), ElementsAre(second, first));
    // Registering a camera again moves it: with 1, `first` now comes before `second` at 5, and is
    // still listed once.
    Transitions().RegisterOverlayCamera(first, 1);
    EXPECT_THAT(interface.Stack(), ElementsAre(first, second));
    // A single camera takes a priority that is in use, and the one that held it drops out of the
    // stack.
    Transitions().RegisterOverlayCamera(first, 5);
    EXPECT_THAT(interface.Stack(), ElementsAre(first));
    // A list is stricter: 5 now belongs to `first`, so `second` is refused with an exception.
    EXPECT_THROW(Transitions().RegisterOverlayCameras({{second, 5}}), ArgumentError);
}

TEST_F(SceneJourney, OnePieceOfMusicFollowsThePlayer) {
    BootIntoRecordingScenes();
    ASSERT_EQ(SoundEngine::AudibleInstances().size(), 1u);
    // Kept across the changes of scene, so that the checks prove that this same instance follows
    // the player.
    const Ref<SoundInstance> music = SoundEngine::AudibleInstances().front();
    const auto location = [&] { return music->GetParameter("MusicLocation"); };
    EXPECT_EQ(location(), 3);
    Transitions().TransitionToRealm();
    Arrive();
    EXPECT_EQ(location(), 1);

    BackgroundAudioStateController& state = BackgroundAudioStateController::Instance();
    // The mini-game outranks the store. With both set the location is 4, and only when the
    // mini-game ends does the store's 2 show.
    state.SetInMiniGame(true);
    state.SetInStore(true);
    EXPECT_EQ(location(), 4);
    state.SetInMiniGame(false);
    EXPECT_EQ(location(), 2);
    PreferenceStore::Instance().SetMusicVolumeAmount(0.25f);
    EXPECT_EQ(music->Volume(), 0.25f);

    BackgroundAudioController::Instance().StopBackgroundAudio();
    Arrive();
    EXPECT_TRUE(SoundEngine::AudibleInstances().empty());
    BackgroundAudioController::Instance().ResumeBackgroundAudio();
    // Fetched anew, so the test doesn't depend on whether resuming reuses the stopped instance.
    // Location and volume have to carry over either way.
    const Ref<SoundInstance> resumed = SoundEngine::AudibleInstances().at(0);
    EXPECT_EQ(resumed->GetParameter("MusicLocation"), 2);
    EXPECT_EQ(resumed->Volume(), 0.25f);
}

} // namespace
} // namespace Pellory
