#pragma once

#include "platform/device/ad_service.h"
#include "platform/device/app_store.h"
#include "platform/device/games_service.h"
#include "platform/device/local_notifications.h"
#include "tests/engine/data_fixture.h"
#include "tests/journeys/journey_driver.h"
#include "tests/localserver/test_server.h"
#include "tests/support/log_capture.h"

#include <source_location>

namespace Pellory {

/// Base of the tests that run the whole client against the real local server. While the client waits for an answer, the
/// clock stands still (see `patience`), so calls don't time out on a slow machine.
///
///     StartNewGame({.livingRoom = 3, .crew = 1});
///     server.Perform(hazel, "game/timer/send_timer_helps/");
///     Skip(600);
///     player.WaitFor("Complete");
class LaunchTest : public DataTest {
protected:
    /// If `isQuiet` is true, no neighbour acts by themselves, and novelties open without being introduced. If
    /// `serverFolder` is empty, the server saves into a temporary folder.
    explicit LaunchTest(bool isQuiet = true, const std::filesystem::path& serverFolder = {});

    void TearDown() override;

    /// Launches the client as the program does. What it has saved during earlier launches of the same test is still
    /// there.
    void Launch();
    /// Calls `Launch`, taps "Play", and calls `AwaitGame`.
    void StartNewGame();
    void StartNewGame(const LocalServer::Beginning& beginning);
    /// Waits until the home is shown and the client has subscribed to pushes. If the game is restarting, this includes
    /// the restart.
    void AwaitGame();
    void Quit();

    /// Plays until `isDone` returns true. Throws an error after a minute of the game's time.
    void Await(const std::function<bool()>& isDone,
               const std::source_location& caller = std::source_location::current());
    /// Plays until `fragment` is a part of the texts on the screen.
    void AwaitText(const Label& fragment);
    /// Runs frames for this much of the game's time, and lets answers arrive.
    void Play(double seconds);
    /// Runs after each step of `Play`. Override it in a test in which other clients play, too.
    virtual void LetOthersPlay() {}
    /// Advances the clocks of the client and the server at once, without running frames for this time. Then plays for
    /// 1.5 seconds, so that the timers notice the new time.
    void Skip(double seconds);

    int CountRequests(std::string_view path) { return static_cast<int>(server.Requests(path).size()); }
    static bool IsInGame();

    LogCapture log;
    LocalServer::TestServer server;
    AdService adService;
    AppStore appStore;
    GamesService gamesService;
    LocalNotifications notifications;
    JourneyDriver player{[this](double seconds) { Play(seconds); }};
    /// How many frames the test runs at most without advancing the game's clock, while the client waits for an answer.
    /// The clock stands still so that a slow server doesn't change the course of the test.
    int patience = 400;

private:
    void LetAnswersArrive();

    /// The calls that are still not answered after `patience` frames, for example because the server holds them back.
    std::vector<std::string> stalledCalls;
};

} // namespace Pellory
