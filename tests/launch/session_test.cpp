/*
 * Launches the whole game against a local test server and checks what becomes of a session that is
 * paused, refused, replaced by another login or restarted. A typical test starts a game, injects a
 * fault or a prepared answer for the login or resume path, and then pauses and resumes. The
 * injection comes first, because it has to be in place when the request arrives. Outcomes are read
 * from request and socket counts, texts on the screen and the contents of the stores.
 */
#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/relationship_store.h"
#include "game/common/player_facing_errors.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/core/stores/time_sync_store.h"
#include "game/core/stores/user_store.h"
#include "net/remote_client.h"
#include "runtime/json.h"
#include "tests/journeys/recording_browser.h"
#include "tests/launch/launch_fixture.h"
#include "tests/launch/ties.h"
#include "ui/views/view_manager.h"

#include <span>

namespace Pellory {
namespace {

using LocalServer::Fault;
using testing::Contains;
using testing::HasSubstr;

constexpr const char* loginPath = "game/auth/oauth/";
constexpr const char* resumePath = "game/auth/resume_connection/";

class Session : public LaunchTest {
protected:
    // The test runs no frames between the two calls, so a caller has to run some afterwards to let
    // the game handle the answer to the resume.
    void PauseAndResume() {
        FrameLoop::SetPaused(true);
        FrameLoop::SetPaused(false);
    }

    // Replaces the server's next answer to a resume with one that carries the notice, then
    // triggers that resume. In the test below, type 2 shows the text, with `View` if there is a
    // URL and `Continue` if there is none, while type 1 makes the game log in anew.
    void ResumeWithNotice(int type, const char* url) {
        const DictionaryRef notice{{"type", type}, {"text", "A fair is in town."}, {"url", url}};
        const DictionaryRef answer{{"startup_notice", notice},
                                   {"tech_tree", DictionaryRef{{"tech_tree_language", "en"}}}};
        server.Inject(resumePath, Fault::Answer(200, Json::Write(answer)));
        PauseAndResume();
    }

    static PelloryApplication& Application() { return PelloryApplication::Instance(); }
};

TEST_F(Session, APauseClosesTheSocketAndAResumeAsksTheServerUntilItAnswers) {
    StartNewGame();
    FrameLoop::SetPaused(true);
    EXPECT_TRUE(RunUntil([&] { return server.CountSockets() == 0; }));

    server.Inject(resumePath, Fault::Garble());
    FrameLoop::SetPaused(false);
    // Pauses and resumes again while the first resume is still unanswered. This must not send a
    // second request, so the count below stays at 1. `Play(0.5)` ends before the retry that the
    // log announces for one second later.
    PauseAndResume();
    Play(0.5);
    EXPECT_EQ(CountRequests(resumePath), 1);
    EXPECT_TRUE(Application().Pausing());
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("will retry in 1s")));

    // `Pausing` stays true until a resume succeeds. The garbled answer was used up by the first
    // request, so the retry, which is request number 2, gets a proper one.
    Await([] { return !Application().Pausing(); });
    AwaitGame();
    player.SaveScreenshot("session_resumed");
    EXPECT_EQ(CountRequests(resumePath), 2);
}

// Before the login there is no session to resume, so the pause has to end by itself, with no
// request to the resume path.
TEST_F(Session, APauseOnTheSplashScreenEndsWithoutTheServer) {
    Launch();
    AwaitText("Play");
    PauseAndResume();
    player.Tap("Play");
    AwaitGame();
    EXPECT_FALSE(Application().Pausing());
    EXPECT_EQ(CountRequests(resumePath), 0);
}

TEST_F(Session, APauseJustAfterTheLoginEndsLikeAnyOther) {
    Launch();
    AwaitText("Play");
    player.input.Tap(player.Find("Play"));
    // Steps in waits of at most a millisecond, to stop in the short span after the login is
    // complete and before the game is shown. The check of `IsInGame` after the loop proves that
    // the span was hit.
    while (!Application().LoginCompleted()) {
        MainThread::WaitForWork(TimeSpan::FromMilliseconds(1));
        RunFrames();
    }
    EXPECT_FALSE(IsInGame());
    PauseAndResume();
    AwaitGame();
    EXPECT_TRUE(Application().LoginCompleted());
    EXPECT_GE(CountRequests(resumePath), 1);
}

TEST_F(Session, AResumeWhoseAnswerBringsNoStateOffersToLogInAgain) {
    // Covers a value of the wrong type, an exception inside a successful answer, a body that is
    // not JSON, and an empty object. The last two have no message to show, so the text of the HTTP
    // status takes its place.
    const std::pair<Fault, const char*> cases[] = {
        {Fault::Answer(200, R"({"startup_notice": 5})"), "The server's answer could not be read."},
        {Fault::Answer(200, R"({"exception": "Closed for repairs"})"), "Closed for repairs"},
        {Fault::Answer(401, "<html>"), "Unauthorized"},
        {Fault::Answer(403, "{}"), "Forbidden"},
    };
    StartNewGame();
    // Each case ends with a new login, so the next one starts from a running game. Requests add up
    // over the cases, which is why they are compared with `before`.
    for (const auto& [answer, reason] : cases) {
        const int before = CountRequests(resumePath);
        server.Inject(resumePath, answer);
        PauseAndResume();
        player.WaitFor(reason);
        // Closes the views on the upper layers and lets time pass. The game must neither send
        // another resume by itself nor lose the `Re-Login` button.
        ViewManager::Instance().DismissAllViewsAboveLayer("default");
        Play(5);
        EXPECT_EQ(CountRequests(resumePath), before + 1);
        player.Tap("Re-Login");
        AwaitGame();
    }
    log.TakeErrors();
}

TEST_F(Session, AGameThatWasLeftOpenEndsWhenItsPlayerLogsInElsewhere) {
    StartNewGame();
    // Repeats the parameters of the game's own last login, so the server takes it for the same
    // player logging in from another place.
    server.Post(loginPath, server.Requests(loginPath).back().parameters);
    EXPECT_TRUE(RunUntil([&] { return server.CountSockets() == 0; }));
    AwaitText("Re-Login");
    log.TakeErrors();
}

TEST_F(Session, AFriendWhoDeletesTheirAccountVanishes) {
    StartNewGame();
    const LocalServer::TestPlayer other = server.CreatePlayer();
    server.Perform(other.userId, "game/relationship/add_relationship/",
                   {{"other_user_id", UserStore::Instance().UserId()}});
    const auto& followers = RelationshipStore::Instance().followers;
    // The follower has to show up before the account is deleted. Otherwise the last wait could
    // succeed on a list that was still empty.
    Await([&] { return !followers.IsEmpty(); });
    server.Post("game/account_deletion/request_user_account_deletion/", {}, other.accessToken);
    Await([&] { return followers.IsEmpty(); });
}

TEST_F(Session, ARefusedResumeOffersToLogInAgain) {
    StartNewGame();
    const int userId = UserStore::Instance().UserId();
    server.Inject(resumePath, Fault::Refuse("Your session has expired.", 401));
    PauseAndResume();
    player.WaitFor("Your session has expired.");
    player.SaveScreenshot("session_refused");
    EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("Resume connection failed")));

    // Starts a scene transition that nothing in this test completes. The assertion then stops the
    // test if the button is covered, since the steps after it depend on that button.
    SceneTransitionController::Instance().PlayDismiss();
    Play(0.5);
    ASSERT_TRUE(player.CanTap("Re-Login")) << "a loading screen that never lifts must not hide the way out";
    player.Tap("Re-Login");
    AwaitGame();
    // One login came from the start and one from `Re-Login`. The unchanged user ID shows that the
    // player got the same account back and not a new one.
    EXPECT_EQ(CountRequests(loginPath), 2);
    EXPECT_EQ(UserStore::Instance().UserId(), userId);
    PauseAndResume();
    Await([] { return !Application().Pausing(); });

    // Simulates that the server ends the session in the middle of the game.
    for (const char* path : {"game/poll/chat/", resumePath})
        server.Inject(path, Fault::Refuse("Your session has expired.", 401));
    // The resume path is refused along with the poll, so a resume cannot rescue the session after
    // this call fails.
    Application().GetRemoteClient().PerformRemoteCall("game/poll/chat/", {}, {}, GetPlayerFacingFailureCallback());
    player.WaitFor("Re-Login");
    player.Tap("Re-Login");
    AwaitGame();
}

TEST_F(Session, ANoticeAtAResumeIsShownOrRestartsTheGame) {
    RecordingBrowser browser;
    StartNewGame();
    ResumeWithNotice(2, "");
    player.WaitFor("A fair is in town.");
    player.Tap("Continue");

    ResumeWithNotice(2, "https://example.org/fair");
    player.WaitFor("A fair is in town.");
    player.Tap("View");
    EXPECT_THAT(browser.opened, testing::ElementsAre("https://example.org/fair"));

    // The restart is recognised by the second login, the first being that of `StartNewGame`.
    ResumeWithNotice(1, "");
    Await([&] { return CountRequests(loginPath) == 2; });
    AwaitGame();
}

TEST_F(Session, BackAsksBeforeLeaving) {
    StartNewGame();
    player.PressBack();
    player.WaitFor("Leave Game?");
    player.SaveScreenshot("session_leave");
    player.Tap("Cancel");
    EXPECT_FALSE(FrameLoop::IsQuitRequested());

    player.PressBack();
    // In this dialog `Continue` confirms leaving, and `Cancel` returns to the game.
    player.input.Tap(player.Find("Continue"));
    Await(FrameLoop::IsQuitRequested);
}

TEST_F(Session, ClearingTheTablesDownloadsThemOnceMore) {
    StartNewGame();
    for (const auto restart : {PelloryApplication::ClearTechTreeAndRestart, PelloryApplication::Restart}) {
        restart();
        AwaitGame();
        // The count runs on over both rounds. It is 6 after the tables were cleared and still 6
        // after the plain restart, so only the first of the two downloads anything.
        EXPECT_EQ(CountRequests("game/version/get_tech_tree_branch"), 6);
    }
}

TEST_F(Session, TwentyRestartsLeaveNothingBehind) {
    constexpr const char* slowPath = "game/feedback/debug_info/";
    // Holds back every answer on this path, so that the calls made below are still open when the
    // game restarts.
    server.Inject(slowPath, Fault::Delay(), LocalServer::Server::always);
    StartNewGame();
    std::vector<int64_t> liveCounts;
    for (int round = 0; round < 20; ++round) {
        // Holds for rounds 1, 4, 7, 10, 13, 16 and 19. They restart with a call and a resume under
        // way, and then restart again at once.
        if (round % 3 == 1) {
            Application().GetRemoteClient().PerformRemoteCall(slowPath);
            Application().ResumeConnection();
            PelloryApplication::Restart();
        }
        PelloryApplication::Restart();
        AwaitGame();
        liveCounts.push_back(Object::LiveCount());
    }
    // One login at the start and one for each of the 20 rounds. The double restarts must therefore
    // lead to a single login.
    EXPECT_EQ(CountRequests(loginPath), 21);
    EXPECT_FALSE(SceneManager::GetSceneByName("Restart"));
    EXPECT_TRUE(RunUntil([&] { return server.CountSockets() == 1; }));
    // Returns the lowest number of objects in five rounds, because the number varies a little from round to round.
    const auto leastFrom = [&](int round) { return std::ranges::min(std::span(liveCounts).subspan(round, 5)); };
    // Compares the minimum of rounds 15 to 19 with that of rounds 4 to 8. The windows lie 11
    // rounds apart, so a leak of one object per round would add about 11 and exceed the limit of
    // 8.
    EXPECT_LT(leastFrom(15) - leastFrom(4), 8) << testing::PrintToString(liveCounts);
}

TEST_F(Session, AStateThatWasAnsweredInAPauseIsAskedForAgainAndTheClockIsRight) {
    // Waits for the call, and lets its answer arrive while the game is paused. Then a neighbour leaves the crew, still
    // during the pause.
    const auto leaveOnceAsked = [this](const char* path, int neighbour) {
        // Takes the count before running any frame, so the request must not have reached the
        // server when this is called, or the loop would wait for another one.
        for (const int before = CountRequests(path); CountRequests(path) == before;)
            RunFrames(1);
        // The server holds back the call to `path` until `ReleaseDelayed`. Lets the answers to all other calls arrive
        // before the pause.
        Play(0.1);
        FrameLoop::SetPaused(true);
        server.ReleaseDelayed();
        // Waits until the answer to this call has arrived. Nothing handles the answer yet, because the paused game runs
        // no frames.
        EXPECT_TRUE(MainThread::WaitForWork(TimeSpan::FromSeconds(20)));
        // The answer that has already arrived still lists this neighbour, so it is out of date by
        // the time the game reads it.
        server.Perform(neighbour, "game/group/leave_group/", {{"group_id", 1}});
        clock.AdvanceSeconds(600);
        FrameLoop::SetPaused(false);
        RunFrames(1);
        // The clock moved on by 600 seconds after the answer was made. Taking the time from that
        // answer as if it were fresh would be wrong by about that much.
        EXPECT_NEAR((TimeSyncStore::CurrentServerTimeThreadSafe() - clock.UtcNow()).TotalSeconds(), 0, 3);
    };
    StartNewGame({.livingRoom = 3, .crew = 1});
    server.Inject(resumePath, Fault::Delay());
    PauseAndResume();
    leaveOnceAsked(resumePath, 900002);
    // The shown ties can match the saved ones only if the game asks for the state again, because
    // the held-back answer still includes the neighbour.
    Await([&] { return ShownTies() == SavedTies(server, 1); });

    // Repeats the check with the answer to a login. It uses another neighbour, since the first one
    // has left the crew already.
    Quit();
    server.Inject(loginPath, Fault::Delay());
    Launch();
    leaveOnceAsked(loginPath, 900003);
    AwaitGame();
    Await([&] { return ShownTies() == SavedTies(server, 1); });
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
