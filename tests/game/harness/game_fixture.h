#pragma once

#include "engine/frame/task.h"
#include "platform/device/ad_service.h"
#include "platform/device/app_store.h"
#include "platform/device/games_service.h"
#include "platform/device/local_notifications.h"
#include "tests/engine/data_fixture.h"
#include "tests/game/harness/outcome.h"
#include "tests/game/harness/sent_call.h"
#include "tests/game/harness/spy.h"
#include "tests/support/log_capture.h"

namespace Nuvo {
struct AchievementConfigAsset;
struct RemoteClientConfiguration;
} // namespace Nuvo

namespace Pellory {

/// The real application, stores and remote client over a scripted network. A test begins logged in,
/// with the sample world's tables and no game state.
///
///     Spy spy(UserStore::Instance().observableGameUser);
///     Outcome<> outcome;
///     UserAPI::SelectAvatar(1, 7, outcome.Success(), outcome.Failure());
///     ExpectCall("game/user/select_avatar/", {{"avatar_type", 1}, {"avatar_id", 7}})
///         .Answer(R"({"user": {"avatar_id": 7}})");
///     EXPECT_EQ(spy.TakeCount(), 1);
///     EXPECT_EQ(outcome.successes, 1);
class GameTest : public DataTest {
protected:
    static constexpr int playerId = 1;
    static constexpr int sampleWorldVersion = 1;

    GameTest();
    ~GameTest() override;

    /// `StartApplication`, `LoadSampleTables` and `LogIn`. Override it to begin earlier.
    void SetUp() override;
    void TearDown() override;

    void StartApplication();
    /// Ends the application and every store as a restart does. The data folder stays.
    void StopApplication();
    void LoadSampleTables();
    /// As "Tester", with the default game configuration and without any request.
    void LogIn();

    /// Feeds the hooks as an answer or a push would. Observers hear of it in the next frame.
    void Deliver(std::string_view json);
    /// `Deliver`, and that frame.
    void Receive(std::string_view json);
    void Receive(const ValueDictionary& answer);
    /// The members of a game state, to every store.
    void ReceiveGameState(std::string_view json);
    /// The members of a game configuration; the others have their defaults.
    void ReceiveConfig(std::string_view json);
    /// Merges tables, by their keys in answers, as a completed update that is not cached.
    void ReceiveTables(std::string_view json);

    /// The oldest call to `path` that has not been taken. Throws, and so fails the test, without one.
    SentCall TakeCall(std::string_view path);
    /// The same, and expects exactly these fields in this order.
    SentCall ExpectCall(std::string_view path, const ValueDictionary& fields = {});
    /// The paths of the calls that have not been taken, oldest first.
    std::vector<std::string> UntakenCalls();

    /// Runs frames, without moving the clock, until work on other threads has ended the task.
    void Await(const Ref<Task>& task);

    /// The server's timestamp in whole seconds.
    static int Now();

    LogCapture log;
    ScriptedNetwork network;
    AdService adService;
    AppStore appStore;
    GamesService gamesService;
    LocalNotifications notifications;
    /// The shipped one. A change may need a new `StartApplication`.
    const Ref<RemoteClientConfiguration> configuration;
    /// Empty until the test adds some.
    const Ref<AchievementConfigAsset> achievementConfig;

private:
    std::vector<std::shared_ptr<ScriptedTransfer>>& Untaken();

    std::vector<std::shared_ptr<ScriptedTransfer>> untaken;
    size_t transfersSeen = 0;
};

} // namespace Pellory
