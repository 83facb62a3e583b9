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

/// The whole client, from its first scene, against the real local server. The clock stands still while
/// an answer is on its way, so a slow machine never makes a call time out.
///
///     StartNewGame({.livingRoom = 3, .crew = 1});
///     server.Perform(hazel, "game/timer/send_timer_helps/");
///     Skip(600);
///     player.WaitFor("Complete");
class LaunchTest : public DataTest {
protected:
    /// In a quiet world no neighbour acts of his own accord. An empty folder stands for one of the test's own.
    explicit LaunchTest(bool isQuiet = true, const std::filesystem::path& serverFolder = {});

    void TearDown() override;

    /// As the program does. The data folder is that of the test's earlier launches.
    void Launch();
    /// `Launch`, a tap on Play, and `AwaitGame`.
    void StartNewGame();
    void StartNewGame(const LocalServer::Beginning& beginning);
    /// Until the home is shown and the subscription is up, through a restart if one is under way.
    void AwaitGame();
    void Quit();

    /// Plays on until it holds. Throws after a minute of the game's time.
    void Await(const std::function<bool()>& isDone,
               const std::source_location& caller = std::source_location::current());
    /// Until some shown text contains this.
    void AwaitText(const Label& fragment);
    /// Runs frames and lets answers arrive, for that much of the game's time.
    void Play(double seconds);
    /// After each frame of `Play`, for a test in which others play too.
    virtual void LetOthersPlay() {}
    /// Moves the clock by that much at once, for client and server alike.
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
    /// For how many frames the clock may stand still until an answer arrives. Each lasts until the server is free, and
    /// then up to a millisecond of real time.
    int patience = 400;

private:
    void LetAnswersArrive();

    /// Calls that were waited for in vain, such as those that the server holds back.
    std::vector<std::string> stalledCalls;
};

} // namespace Pellory
