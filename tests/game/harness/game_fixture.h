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

/// Tests run the real application, with its stores and its remote client, over a scripted network. At first, the player
/// is logged in, and the client has the tables of the sample world, but no game state.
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

    /// Starts the application, loads the sample tables and logs in. Override this if the tests begin earlier, for
    /// example before the login.
    void SetUp() override;
    void TearDown() override;

    void StartApplication();
    /// Ends the application and removes all stores, as a restart does. Saved files stay.
    void StopApplication();
    void LoadSampleTables();
    /// Logs in as "Tester", with the default game configuration, and without sending a request.
    void LogIn();

    /// Runs the hooks for the members of this JSON object, as if it were an answer or a push. The observers of the
    /// stores are notified in the next frame.
    void Deliver(std::string_view json);
    /// Does the same as `Deliver`, and then runs the next frame.
    void Receive(std::string_view json);
    void Receive(const DictionaryRef& answer);
    /// Receives a game state with these members.
    void ReceiveGameState(std::string_view json);
    /// Receives a game configuration with these members. All others have their defaults.
    void ReceiveConfig(std::string_view json);
    /// Receives rows of some tables, such as `{"items": {"9": {"id": 9}}}`, and waits until they are merged into the
    /// current tables.
    void ReceiveTables(std::string_view json);

    /// Returns the client's oldest call to `path` that this function hasn't returned yet. If there is none, this
    /// throws, and the test fails.
    SentCall TakeCall(std::string_view path);
    /// Takes a call like `TakeCall`, and expects that it has exactly these parameters, in this order.
    SentCall ExpectCall(std::string_view path, const DictionaryRef& fields = {});
    /// Returns the paths of the calls that `TakeCall` hasn't returned yet, the oldest first. This refuses the calls
    /// that ask for the game state, and doesn't return them.
    std::vector<std::string> UntakenCalls();

    /// Waits until other threads have ended the task. Runs frames meanwhile, without moving the clock.
    void Await(const Ref<Task>& task);

    /// Returns the server's time in whole seconds.
    static int Now();

    LogCapture log;
    ScriptedNetwork network;
    AdService adService;
    AppStore appStore;
    GamesService gamesService;
    LocalNotifications notifications;
    /// The client's configuration. Some changes only take effect when the test calls `StartApplication` again.
    const Ref<RemoteClientConfiguration> configuration;
    /// The achievements of the game. There are none until the test adds some.
    const Ref<AchievementConfigAsset> achievementConfig;

private:
    std::vector<std::shared_ptr<ScriptedTransfer>>& Untaken();

    std::vector<std::shared_ptr<ScriptedTransfer>> untaken;
    size_t transfersSeen = 0;
};

} // namespace Pellory
