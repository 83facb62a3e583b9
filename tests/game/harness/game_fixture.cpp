/*
 * Runs the real application for a test, with scripted transfers in place of the network. SetUp
 * starts the application, loads the sample tables and logs in, in that order, because each step
 * uses what the one before it created. A test then pushes answers in through Receive and takes the
 * calls that the client sent through TakeCall or ExpectCall. The list of untaken calls connects
 * the two sides: a call stays there until a test takes it.
 */
#include "tests/game/harness/game_fixture.h"

#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_controller.h"
#include "app/auth/login_auth.h"
#include "app/storage/base_user_key_value_storage.h"
#include "app/stores/base_records.h"
#include "engine/data/type_registry.h"
#include "engine/frame/worker_pool.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/boot/game_registration.h"
#include "game/boot/pellory_application.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/api/auth_api.h"
#include "game/core/records/pellory_config.h"
#include "game/core/stores/auth_store.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/store/model/video/rewarded_video_controller.h"
#include "game/store/ui/iap_controller.h"
#include "net/http_form.h"
#include "net/remote_client.h"
#include "net/remote_client_configuration.h"
#include "tests/game/core/sample_world.h"

namespace Pellory {

GameTest::GameTest()
    : configuration(RemoteClientConfiguration::LoadShipped()), achievementConfig(New<AchievementConfigAsset>()) {
    RegisterGameTypes(TypeRegistry::Instance());
    // Turns off the metrics that are sent in batches. Their calls would appear among those that a test expects.
    configuration->metricsEnabled = false;
}

GameTest::~GameTest() = default;

void GameTest::SetUp() {
    StartApplication();
    LoadSampleTables();
    LogIn();
}

void GameTest::TearDown() {
    // Background work must end first, as it could otherwise reach for singletons that are being
    // cleared.
    WorkerPool::WaitUntilIdle();
    StopApplication();
    // The override is static and outlives the application, so it would leak into the next test.
    AuthStore::overrideLogin = nullptr;
    EngineTest::TearDown();
}

void GameTest::StartApplication() {
    PelloryConfig::Instance().SetServerConfiguration(configuration);
    PelloryConfig::Instance().alwaysApplyTechTreeUpdates = false;
    SceneNode::Create("CoroutineRunner")->AddComponent<CoroutineRunner>();
    // Created only if no instance exists, so one that is already there is kept. The toast manager
    // below follows the same rule.
    if (!AchievementController::TryInstance())
        SceneNode::Create("Achievements")->AddComponent<AchievementController>()->config = achievementConfig;
    SceneNode::Create("Purchases")->AddComponent<IAPController>();
    SceneNode::Create("Videos")->AddComponent<RewardedVideoController>();
    if (!PelloryToastManager::TryInstance())
        SceneNode::Create("Toasts")->AddComponent<PelloryToastManager>();
    SceneNode::Create("Application")->AddComponent<PelloryApplication>();
    SceneNode::Create("Timers")->AddComponent<TimerTrackingController>();
    RunFrames();
}

void GameTest::StopApplication() {
    // The check lets TearDown run even if a test has stopped the application itself.
    if (PelloryApplication* application = PelloryApplication::TryInstance())
        application->Clean();
    SingletonUtility::ClearSingletonInstances();
    RunFrames();
}

void GameTest::LoadSampleTables() {
    const Ref<TechTree> tables = LoadSampleWorld();
    tables->version = sampleWorldVersion;
    tables->techTreeLanguage = "en";
    TechTreeStore::Instance().UpdateTechTree(tables);
    // The event is raised by hand, so listeners learn of the tables before the login begins.
    TechTreeStore::Instance().InvokeTechTreeUpdatedEvent();
}

void GameTest::LogIn() {
    // The user record has to be in the stores before OnLogin, which starts the work that depends
    // on the player.
    Receive({{"user", DictionaryRef{{"user_id", playerId}, {"username", "Tester"}}}, {"config", DictionaryRef()}});
    New<BaseUserKeyValueStorage>(configuration->techTreeCacheDesignation, playerId);
    BaseLoginPacket packet;
    packet.accessToken = "test-token";
    AuthStore::Instance().ProcessLoginPacket(packet);
    PelloryApplication::Instance().OnLogin();
}

void GameTest::Deliver(std::string_view json) {
    // Goes straight to the response hooks, so no request is needed. Unlike Receive, it runs no
    // frames, which lets a test look at the state in between.
    PelloryApplication::Instance().GetRemoteClient().TriggerResponseHooks(Json::Parse(json));
}

void GameTest::Receive(std::string_view json) {
    Deliver(json);
    RunFrames();
}

void GameTest::Receive(const DictionaryRef& answer) {
    // The detour through text gives the stores freshly parsed objects, so they share nothing with
    // the test's dictionary.
    Receive(Json::Write(answer));
}

void GameTest::ReceiveGameState(std::string_view json) {
    Receive(DictionaryRef{{"game_state", Json::Parse(json)}});
}

void GameTest::ReceiveConfig(std::string_view json) {
    Receive(DictionaryRef{{"config", Json::Parse(json)}});
}

void GameTest::ReceiveTables(std::string_view json) {
    const DictionaryRef update = Json::Parse(json).AsDictionary();
    // The version is one above the current one, so successive updates keep rising. Marking the
    // update as partial lets a test send a few rows without losing the others. Values that the
    // caller gave for these three keys are overwritten.
    update.Set("version", TechTreeStore::Tables().Version() + 1);
    update.Set("tech_tree_language", "en");
    update.Set("is_partial", true);
    Receive(DictionaryRef{{"tech_tree", update}});
    // The update is applied asynchronously and may need more frames than Receive runs.
    Await(TechTreeStore::Instance().OnTechTreeUpdateCompleteAsync());
}

std::vector<std::shared_ptr<ScriptedTransfer>>& GameTest::Untaken() {
    // Requests that are queued but not yet sent must go out first, or a test would miss them.
    PelloryApplication::Instance().GetRemoteClient().SendReadyRequests();
    // The index marks how far the transfers have been copied. With 5 transfers and 3 seen, those
    // at 3 and 4 are added, so a call that was taken doesn't come back.
    while (transfersSeen < network.transfers.size())
        untaken.push_back(network.transfers[transfersSeen++]);
    return untaken;
}

std::vector<std::string> GameTest::UntakenCalls() {
    std::vector<std::string> paths;
    // Answering here can't disturb the list that is being filtered: calls made in response wait
    // among the network's transfers until Untaken runs again.
    std::erase_if(Untaken(), [&](const std::shared_ptr<ScriptedTransfer>& transfer) {
        // Refuses the calls that ask for the game state, and leaves their paths out of the result. The client may make
        // such a call after any refused call, and most tests don't expect it.
        const bool asksForState = SentCall(transfer).Path() == AuthAPI::resumeConnectionPath;
        if (asksForState)
            transfer->Answer({}, 403);
        else
            paths.push_back(SentCall(transfer).Path());
        return asksForState;
    });
    return paths;
}

SentCall GameTest::TakeCall(std::string_view path) {
    const auto isMeant = [&](const std::shared_ptr<ScriptedTransfer>& sent) { return SentCall(sent).Path() == path; };
    // Finds the earliest untaken call with this path, so repeated calls are taken in the order in
    // which they were sent.
    const auto found = std::ranges::find_if(Untaken(), isMeant);
    if (found == untaken.end())
        throw InvalidOperationError(Format("No call to {0} among [{1}]", path, Join(UntakenCalls(), ", ")));
    // The copy must come before the erase, which destroys the element that the iterator refers to.
    const SentCall call(*found);
    untaken.erase(found);
    return call;
}

SentCall GameTest::ExpectCall(std::string_view path, const DictionaryRef& fields) {
    const SentCall call = TakeCall(path);
    // A wrong body is recorded as a failure without ending the test, so the call is still returned
    // and can be answered. Comparing the encoded form also catches fields that shouldn't be there.
    EXPECT_EQ(call.Body(), EncodeForm(fields)) << path;
    return call;
}

void GameTest::Await(const Ref<Task>& task) {
    // On a timeout this leaves Await alone, so the calling test goes on with the failure recorded.
    ASSERT_TRUE(RunUntil([&] { return task->IsDone(); }));
    // Without this, a task that ended in an error would pass for a finished one.
    task->RethrowIfFailed();
}

int GameTest::Now() {
    // Uses the server's clock, as the code under test does for its dates, so both agree even if
    // the local clock differs.
    return static_cast<int>(TimeSyncStore::Instance().CurrentServerTimestamp());
}

} // namespace Pellory
