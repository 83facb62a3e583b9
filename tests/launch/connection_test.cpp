/*
 * Checks that the client catches up with the server after its WebSocket was lost, a call was
 * refused or an answer went missing. The tests cut sockets or put faults on request paths, change
 * something on the server meanwhile, and wait until the client agrees with it again. `GoodsAtOdds`
 * compares the player's goods, and `ShownTies` with `SavedTies` the crew and the like. Faults are
 * put in place before the event that sets off the requests they are meant for. Request counts are
 * mostly compared with an earlier count, which shows both that the client asks again and that it
 * stops.
 */
#include "engine/frame/frame_loop.h"
#include "game/boot/pellory_application.h"
#include "game/chat/model/chat_api.h"
#include "game/chat/model/chat_store.h"
#include "game/chat/model/mail_store.h"
#include "game/core/stores/connectivity_store.h"
#include "net/remote_client.h"
#include "tests/game/harness/outcome.h"
#include "tests/launch/goods.h"
#include "tests/launch/launch_fixture.h"
#include "tests/launch/ties.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using Connection = LaunchTest;
using LocalServer::Fault;

constexpr const char* chatPath = "game/poll/chat/";

TEST_F(Connection, PollsStandInForTheSocketUntilItIsBack) {
    // The server does the counting. Exactly one socket must listen, so a second subscription left
    // over from a reconnection wouldn't pass.
    const auto isListening = [&] { return server.CountSockets({.channel = "game/subscribe/notices/"}) == 1; };
    StartNewGame();
    Await(isListening);
    Play(1);
    // Polls may have run before the socket was connected, so later counts are compared with this
    // one. While the socket is up, no chat poll may be added.
    const int firstPolls = CountRequests(chatPath);
    Play(30);
    EXPECT_EQ(CountRequests(chatPath), firstPolls);
    EXPECT_GE(CountRequests("game/nonessential/ping/"), 1);

    // Comes before the sockets are dropped, because otherwise the client could connect again at
    // once.
    server.Inject(LocalServer::Request::handshake, Fault::Drop(), LocalServer::Server::always);
    server.DropSockets();
    Await([] { return !ConnectivityStore::Instance().SubscriptionConnected(); });
    const DictionaryRef mail{{"id", 7}};
    // No socket can be opened now, so the mail has to arrive by a poll. The check of `lastId`
    // below shows that it did.
    server.Serve("game/poll/mail/", [mail](LocalServer::Call& call) { call.answer["mails"] = ListRef{mail}; });
    // Changes the points while no socket is there to tell of it. The goods are compared after the
    // reconnection, when the client must have fetched them by itself.
    server.ChangePlayer(R"({"bank_account": {"points": 77}})");
    Play(65);
    // Six polls during the 65 played mean about one for every 10.
    EXPECT_GE(CountRequests(chatPath), firstPolls + 6);
    EXPECT_GE(CountRequests("game/nonessential/poll_shard_realm_state/"), 2);
    EXPECT_EQ(MailStore::Instance().lastId, 7);
    player.SaveScreenshot("socket_down");
    // Expects only errors about the lost WebSocket. The polls don't need it, so the server has answered all of them.
    EXPECT_THAT(log.TakeErrors(), testing::Each(testing::HasSubstr("WebSocket")));

    server.ClearFaults();
    Await(isListening);
    Play(1);
    const int allPolls = CountRequests(chatPath);
    Play(30);
    EXPECT_EQ(CountRequests(chatPath), allPolls);
    EXPECT_TRUE(ConnectivityStore::Instance().InternetConnected());
    EXPECT_THAT(GoodsAtOdds(server), testing::IsEmpty()) << "no push has told of the change";

    // The fault is set during the pause, so that it is in place when the client resumes and tries
    // to connect. The polls must then step in a second time.
    FrameLoop::SetPaused(true);
    Play(3);
    server.Inject(LocalServer::Request::handshake, Fault::Drop(), LocalServer::Server::always);
    FrameLoop::SetPaused(false);
    Play(60);
    EXPECT_GE(CountRequests(chatPath), allPolls + 5) << "nor does it come back after a pause";
    log.TakeErrors();
}

TEST_F(Connection, WhatAShortLossKeptAwayIsAskedFor) {
    StartNewGame({.livingRoom = 3, .crew = 1});
    Await([] { return ConnectivityStore::Instance().SubscriptionConnected(); });
    // Nothing keeps the client from connecting again here. The two changes fall into the short
    // gap, so the client has to ask for them after it is back.
    server.DropSockets();
    server.ChangePlayer(R"({"bank_account": {"points": 77}})");
    server.Perform(900002, "game/group/leave_group/", {{"group_id", 1}});
    Await([&] { return GoodsAtOdds(server).empty() && ShownTies() == SavedTies(server, 1); });
    log.TakeErrors();
}

TEST_F(Connection, WhatBecameOfTheCrewBeforeTheSocketWasBackIsAskedForUntilThereIsAnAnswer) {
    const auto agree = [&] { return ShownTies() == SavedTies(server, 1); };
    StartNewGame({.livingRoom = 3, .crew = 1});
    // Holds the next handshake back until `ReleaseDelayed`. The pause and the resumption make the
    // client connect anew, and the delay opens a gap in which the crew can change unnoticed.
    server.Inject(LocalServer::Request::handshake, Fault::Delay());
    FrameLoop::SetPaused(true);
    FrameLoop::SetPaused(false);
    // The first handshake belongs to the launch, and the second is the one that is being held
    // back.
    Await([&] { return CountRequests(LocalServer::Request::handshake) == 2; });
    // Willow leaves the crew after the client has fetched the player's state, but before its WebSocket is connected
    // again.
    server.Perform(900002, "game/group/leave_group/", {{"group_id", 1}});
    server.ReleaseDelayed();
    Await(agree);

    // Gives the chat of crew 2 a message before the player joins, so there is something to fetch
    // afterwards.
    server.Perform(900005, "game/message/v2/send_group_chat/", {{"group_id", 2}, {"message", "Hello!"}});
    // Refuses each of the two paths three times. The client can agree with the server only if it
    // goes on asking after these refusals.
    for (const char* path : {chatPath, "game/group/get_user_group_status_v2/"})
        server.Inject(path, Fault::Refuse("Busy"), 3);
    server.JoinCrew(2);
    Await(agree);
    log.TakeErrors();
}

TEST_F(Connection, WhatThePlayerSaidShowsAlsoWhenItsAnswerWasLostAndAnotherRefused) {
    constexpr const char* path = "game/message/v2/send_group_chat/";
    StartNewGame({.livingRoom = 3, .crew = 1});
    // The faults on one path are used up in this order. The message reaches the server the first
    // time, but its answer is lost, and the repeated call is refused. So no call reports success,
    // and the message must show all the same.
    server.Inject(path, Fault::DropInBody());
    server.Inject(path, Fault::Refuse("Busy"));
    ChatAPI::SendGroupChat(1, "Hello!", false, {}, {}, true);
    Await([] { return !ChatStore::Instance().groupChats.Messages().empty(); });
    log.TakeErrors();
}

TEST_F(Connection, WhatWasMissedIsAskedForUntilThereIsAnAnswer) {
    constexpr const char* statePath = "game/auth/resume_connection/";
    StartNewGame();
    Await([] { return ConnectivityStore::Instance().SubscriptionConnected(); });
    // Starting the game may already have asked for the state, so the test counts from here.
    const int callsBefore = CountRequests(statePath);
    // Makes the next request for the player's state fail, as if a proxy answered in place of the server.
    server.Inject(statePath, Fault::Answer(503, "<html>Back soon"));
    server.DropSockets();
    // The two requests are the one that fails and its repetition.
    Await([&] { return CountRequests(statePath) == callsBefore + 2; });
    // Plays on to show that the repetitions end with the first proper answer.
    Play(15);
    EXPECT_EQ(CountRequests(statePath), callsBefore + 2);
    log.TakeErrors();
}

TEST_F(Connection, ASessionThatTheServerHasForgottenIsNotTakenForALostConnection) {
    StartNewGame();
    // Refuses the socket, the chat poll and the request for the player's state alike, so each of
    // these ways tells the client that the session is gone. It must then offer a new login instead
    // of waiting for the connection.
    for (const char* path : {LocalServer::Request::handshake, chatPath, "game/auth/resume_connection/"})
        server.Inject(path, Fault::Refuse("Your session has expired.", 401), LocalServer::Server::always);
    server.DropSockets();
    AwaitText("Re-Login");
    // The faults have no end of their own and would hit the new session as well, so they are
    // lifted before the tap.
    server.ClearFaults();
    player.Tap("Re-Login");
    AwaitGame();
    log.TakeErrors();
}

TEST_F(Connection, ACallWhoseAnswerWasLostHasItsEffectOnceWhenThePlayerTriesAgain) {
    StartNewGame({.livingRoom = 2});
    server.Perform(900001, "game/message/post_user_comment/", {{"to_user_id", 1}, {"comment", "Hello!"}});
    // Comes before `errand` is built, which takes its id from the quests that the server has saved
    // by then.
    server.Perform(1, "game/duration_quests/get_quests/");
    const DictionaryRef errand{
        {"quest_instance_id", server.Saved("duration_quests.city_quests").AsList()[0].Get("id")}};
    server.Perform(1, "game/duration_quests/start_city_quest/", errand);
    server.Perform(1, "game/quests/start_story_quest/", {{"entity_type", "USER"}, {"entity_id", 1}, {"quest_id", 1}});
    // The errand and the story quest have only just been started, and time must pass before they
    // can be completed.
    Skip(200);

    // Withholds the player's state, for which the client asks after a failed call. So the client can't see that the
    // call has taken effect.
    server.Inject("game/auth/resume_connection/", Fault::Delay(), LocalServer::Server::always);
    // The ids are read from the server's saved state when this list is built, so the comment and
    // the quests must exist already.
    const std::pair<const char*, DictionaryRef> calls[] = {
        {"game/duration_quests/collect_city_quest/", errand},
        {"game/message/delete_user_comments/",
         {{"comment_id_list", ListRef{server.Saved("wall").AsList()[0].Get("id")}}}},
        // Completes a stage of a quest. The test makes each of these calls twice, because the first answer is lost. If
        // the server took the second call for a new one, it would try to complete the next stage, too, and refuse the
        // call because that stage isn't finished.
        {"game/quests/complete_story_quest_stage/",
         {{"quest_instance_id", 1}, {"stage_instance_id", server.Saved("story_quests.instances.1.stage_instance_id")}}},
    };
    for (const auto& [path, parameters] : calls) {
        SCOPED_TRACE(path);
        const auto outcome = New<Outcome<>>();
        const auto call = [&] {
            // Counts successes and failures together, so the wait below ends with either outcome.
            // The first call of each pair is meant to fail.
            const auto count = [&] { return outcome->successes + std::ssize(outcome->failures); };
            const auto before = count();
            PelloryApplication::Instance().GetRemoteClient().PerformRemoteCall(path, parameters, outcome->Success(),
                                                                               outcome->Failure());
            Await([&] { return count() > before; });
        };
        // Hits the first call only. The server carries that call out, and the second one must
        // succeed without a second effect.
        server.Inject(path, Fault::DropInBody());
        call();
        EXPECT_EQ(outcome->failures.size(), 1);
        call();
        EXPECT_EQ(outcome->successes, 1) << testing::PrintToString(outcome->failures);
    }
    // The player's state is still withheld, so the client can't owe its matching goods to that
    // request.
    EXPECT_THAT(GoodsAtOdds(server), testing::IsEmpty());
}

TEST_F(Connection, AServerWithoutConfigurationAndTablesCanBePlayedOnAndIsNotFlooded) {
    // The login yields just a token and a user id, and the client must get into the game with no
    // more than that.
    server.Answer("game/auth/oauth/", {{"access_token", "unknown"}, {"user", DictionaryRef{{"user_id", 7}}}});
    Launch();
    Await(IsInGame);
    Play(5);
    const int firstPolls = CountRequests(chatPath);
    Play(40);
    // No chat poll may be added during these 40, although the server has told the client nothing
    // about how often to ask.
    EXPECT_EQ(CountRequests(chatPath), firstPolls);
    EXPECT_EQ(CountRequests("game/poll/competitions/"), 1);
    EXPECT_EQ(CountRequests("game/auth/oauth/"), 1);
    EXPECT_LE(CountRequests("game/relationship/get_online_friends/"), 1);
    Play(20);
    // After another 20 exactly one poll has been added. That is far fewer than the six or more in
    // 65 that the first test expects while the socket is down.
    EXPECT_EQ(CountRequests(chatPath), firstPolls + 1);
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
