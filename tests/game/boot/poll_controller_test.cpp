/*
 * Checks which requests the client sends by itself to stay up to date, in which order and how
 * often. `Polls` covers `PollController`: periods, retries, pauses and the polls that stand in for
 * a lost connection. `Channels` adds `SubscriptionController`, which joins channels over the
 * socket. Tests let time pass and then take the recorded requests. Taking removes them from the
 * record, so each check sees only what has been sent since the one before.
 */
#include "game/boot/pellory_application.h"
#include "game/boot/polls/poll_controller.h"
#include "game/boot/polls/subscription_controller.h"
#include "game/core/api/poll_api.h"
#include "game/core/stores/connectivity_store.h"
#include "tests/game/boot/poll_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

class Polls : public PollTest {
protected:
    // The home at 15, 15 gives the player a segment of their own, number 11 in the tests of the
    // channels. The requests of the setup are taken last, so that no test counts them.
    void SetUp() override {
        PollTest::SetUp();
        Send({Owned(playerId, {SiteType::USER_CITY, playerId}, {{"x", 15}, {"y", 15}})});
        OpenSocket();
        TakeRequests();
    }

    // Changes only what the store says about the connection and leaves the socket alone. The three
    // frames give the controllers time to react and send.
    void SetConnected(bool connected) {
        ConnectivityStore::Instance().UpdateSubscriptionConnectivity(connected);
        RunFrames(3);
    }
};

// The list fixes both order and number. The chat and the status of the group are each asked for
// twice, the other paths once, even after 100 seconds.
TEST_F(Polls, TheFirstAskForEverythingOnce) {
    SceneNode::Create("Polls")->AddComponent<PollController>();
    PassTime(100);
    EXPECT_THAT(TakePaths(),
                ElementsAre("game/poll/notices/", "game/poll/chat/", "game/private_message/get_inbox/",
                            "game/poll/mail/", "game/timer/get_timer_help_requests/", "game/world/get_user_city",
                            "game/nonessential/poll_segments_realm_state", "game/poll/iap_subscriptions/",
                            "game/group/get_user_group_status_v2/", "game/poll/competitions/",
                            "game/cross_promo/get_last_cross_promo_id/", "game/duration_quests/get_city_quests/",
                            "game/duration_quests/get_clan_quests/", "game/group/get_user_group_status_v2/",
                            "game/nonessential/poll_clan_realm_state/", "game/poll/chat/",
                            "game/clan_reward/get_user_clan_chest_reward_stats/", "game/poll/entity_action_records/",
                            "game/nonessential/ping/"));
}

TEST_F(Polls, ParametersThatSayNothingAreLeftOut) {
    // For story quests, no date and the date 0 differ: the first gives an empty content, the
    // second "last_updated_date=0". For competitions, 0 itself means that there is no date, and it
    // is left out.
    PollAPI::PollStoryQuests(std::nullopt, {}, {}, true);
    PollAPI::PollStoryQuests(0, {}, {}, true);
    PollAPI::PollCompetitions({}, 0, {}, {}, true);
    PollAPI::PollCompetitions({4, 5}, 9, {}, {}, true);
    RunFrames(3);
    EXPECT_THAT(TakeContents("poll/"),
                ElementsAre("", "last_updated_date=0", "include_competition_winners=True",
                            "existing_competition_instance_ids=4&existing_competition_instance_ids=5&"
                            "last_updated_date=9&include_competition_winners=True"));
}

TEST_F(Polls, TheFallbackSetTakesThePlaceOfThePingWhileTheConnectionIsDown) {
    Configure({{"ping_period", 4}, {"chat_poll_period", 3}, {"shard_realm_state_poll_period", 5}});
    StartPolling();
    SetConnected(false);
    // Observers are told again although nothing has changed. The fallback polls must not start a
    // second time, so each path occurs once below.
    ConnectivityStore::Instance().subscription.NotifyObservers();
    RunFrames(3);
    EXPECT_THAT(TakePaths(), ElementsAre("game/poll/notices/", "game/poll/chat/", "game/private_message/get_inbox/",
                                         "game/poll/mail/", "game/timer/get_timer_help_requests/",
                                         "game/world/get_user_city", "game/nonessential/poll_segments_realm_state",
                                         "game/poll/story_quests/", "game/poll/entity_action_records/"));
    // In 5.5 seconds the chat period of 3 and the realm period of 5 each end once. The inbox
    // follows the chat's period, and there is no ping among the paths.
    PassTime(5.5);
    EXPECT_THAT(TakePaths(), ElementsAre("game/poll/chat/", "game/private_message/get_inbox/",
                                         "game/nonessential/poll_shard_realm_state/"));

    SetConnected(true);
    // The gaps of 4 and 4 seconds mean three pings in 9 seconds, so the first one is sent soon
    // after the connection is back.
    PassTime(9);
    EXPECT_THAT(TakeSecondsBetween("ping"), ElementsAre(4, 4));
    EXPECT_THAT(TakePaths("chat"), ElementsAre("game/poll/chat/")) << "for what came with neither";
    TakePaths();

    // During a pause the loss of the connection must not start the fallback polls.
    PelloryApplication::Instance().OnPause();
    SetConnected(false);
    EXPECT_THAT(TakePaths(), IsEmpty());
}

TEST_F(Polls, AClockFarAheadDelaysTheFirstPingByOnePeriodAtMost) {
    Configure({{"ping_period", 10}});
    // The server's time is a day behind, so the client's clock seems to be 86400 seconds ahead.
    // The first ping must still come after one period, between the 9th and the 11th second.
    Receive(DictionaryRef{{"server_time", Now() - 86400}});
    StartPolling();
    PassTime(9);
    EXPECT_THAT(TakePaths("ping"), IsEmpty());
    PassTime(2);
    EXPECT_THAT(TakePaths("ping"), SizeIs(1));
}

TEST_F(Polls, ResumesDuringAPollAddOneMoreRun) {
    StartPolling();
    // The poll for mail stays unanswered, so it is still running when the application resumes
    // again and again. The segments are answered and can be polled each time.
    unansweredPaths.Add("game/poll/mail/");
    for (int resume = 0; resume < 4; ++resume) {
        PelloryApplication::Instance().OnApplicationResumed.Invoke();
        PassTime(2);
    }
    EXPECT_THAT(TakePaths("mail"), SizeIs(1));
    EXPECT_THAT(TakePaths("poll_segments"), SizeIs(4));

    unansweredPaths.Clear();
    // Ending the open calls lets the mail poll finish. The resumes that came meanwhile were merged
    // into a single further run, which isn't sent at once but within the next ten seconds.
    for (const std::shared_ptr<ScriptedTransfer>& transfer : network.transfers)
        transfer->Answer({{"exception", "Busy"}}, 400);
    PassTime(0.8);
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Remote call failed: Busy")));
    EXPECT_THAT(TakePaths("mail"), IsEmpty());
    PassTime(10);
    EXPECT_THAT(TakePaths("mail"), SizeIs(1));
}

TEST_F(Polls, OnlyMessagesAreAskedForAgainAndOnlyUntilTheyAreRefusedForGood) {
    const char* inboxPath = "game/private_message/get_inbox/";
    const char* crewPath = "game/nonessential/poll_clan_realm_state/";
    // Resumes the application, ends the two held polls in the given way and counts how often each
    // path was asked for. A count of 2 means that the poll was repeated once. The 30 seconds leave
    // time for a repetition.
    const auto resume = [&](const auto& end) {
        unansweredPaths = {inboxPath, crewPath};
        PelloryApplication::Instance().OnApplicationResumed.Invoke();
        RunFrames();
        unansweredPaths.Clear();
        for (const std::shared_ptr<ScriptedTransfer>& transfer : network.transfers)
            end(*transfer);
        PassTime(30);
        log.TakeErrors();
        // The size is converted so that the result has the same type as `std::pair(2, 1)`.
        const auto count = [&](const char* path) { return static_cast<int>(TakePaths(path).size()); };
        return std::pair(count(inboxPath), count(crewPath));
    };
    StartPolling();
    // A lost connection, a 502 and a 500 may all pass, so the inbox is asked for again. The realm
    // state of the crew is not.
    EXPECT_EQ(resume([](ScriptedTransfer& transfer) { transfer.Fail("Reset by peer"); }), std::pair(2, 1));
    EXPECT_EQ(resume([](ScriptedTransfer& transfer) { transfer.End({.status = 502, .body = "<html>"}); }),
              std::pair(2, 1));
    EXPECT_EQ(resume([](ScriptedTransfer& transfer) { transfer.Answer({{"exception", "Busy"}}, 500); }),
              std::pair(2, 1));
    // A 404 is final with either body, so even the inbox is asked for only once.
    for (const char* refusal : {"<html>No such page", R"({"exception": "Busy"})"})
        EXPECT_EQ(resume([&](ScriptedTransfer& transfer) { transfer.End({.status = 404, .body = refusal}); }),
                  std::pair(1, 1));
}

TEST_F(Polls, SegmentsArePolledOnceUntilAFailureOrAPause) {
    StartPolling();
    const char* path = "game/nonessential/poll_segments_realm_state";
    // The result tells whether the controller has sent anything, and the frames let the answer
    // arrive before the next poll.
    const auto poll = [&](int right) {
        const bool hasPolled = PollController::Instance().PerformWorldPoll({50, right, 0, 0}, true);
        RunFrames(3);
        return hasPolled;
    };
    EXPECT_TRUE(poll(50));
    EXPECT_FALSE(poll(50));
    // The range ends before it begins, so there is nothing to ask for.
    EXPECT_FALSE(poll(49));
    answers.Set(path, {{"exception", "Busy"}});
    // Segment 5 is known already, so only segment 6 is requested. The request fails, and the same
    // range has to be polled again.
    EXPECT_TRUE(poll(60));
    EXPECT_THAT(log.TakeErrors(), testing::Contains(HasSubstr("Error when polling world state: Busy")));
    answers.Clear();
    EXPECT_TRUE(poll(60));
    // Changes may be missed during a pause, so both segments count as unknown again.
    PelloryApplication::Instance().OnApplicationPaused.Invoke();
    EXPECT_TRUE(poll(60));
    // The "&i" belongs to the next parameter. It shows that the list of segments ends there.
    EXPECT_THAT(TakeContents(path),
                ElementsAre(StartsWith("segment_ids=5&i"), StartsWith("segment_ids=6&i"), StartsWith("segment_ids=6&i"),
                            StartsWith("segment_ids=5&segment_ids=6&i")));

    RecordingRealmScene gliding;
    // The range is new, but nothing is polled while the camera still moves.
    gliding.glide = 1000;
    EXPECT_FALSE(poll(70));
}

TEST_F(Polls, NoticesAboutTheGroupOrFriendsArePolledForOnce) {
    StartPolling();
    // Notices 2 and 3 have the same type but cause only one request for each of the two lists of
    // friends.
    Receive(R"({"notices_map": {"0": [{"id": 1, "type": 52}, {"id": 2, "type": 10}, {"id": 3, "type": 10}]}})");
    RunFrames(3);
    EXPECT_THAT(TakePaths(), ElementsAre("game/group/get_user_group_status_v2/", "game/relationship/get_followed/",
                                         "game/relationship/get_followers/"));
}

TEST_F(Polls, QueuedPromotionsAndExpiringSubscriptionsAreAskedAbout) {
    Configure({{"default_user_subscription_poll_period", 30}});
    StartPolling();
    Receive(R"({"promos_queued": true})");
    const DictionaryRef subscription{{"product_id", "club"}, {"expiry_date", Now() + 10}};
    Receive(DictionaryRef{{"user_subscriptions", DictionaryRef{{"club", subscription}}}});
    PassTime(20);
    // The gap doubles after each request: 2, 4 and 8 seconds make 14. The next gap would be 16 and
    // end after 30 seconds, beyond the 20 that have passed.
    EXPECT_THAT(TakeSecondsBetween("get_products"), ElementsAre(2, 4, 8));
    Receive(R"({"promos_queued": false})");
    EXPECT_THAT(TakePaths(), IsEmpty());
    // The subscription ended after 10 seconds, but with a period of 30 it is asked about only now,
    // between the 20th and the 35th second.
    PassTime(15);
    EXPECT_THAT(TakePaths(), ElementsAre("game/poll/iap_subscriptions/"));
}

TEST_F(Polls, AnExpiringSubscriptionIsAskedAboutOnceAMinuteWhenTheServerNamesNoPeriod) {
    StartPolling();
    const DictionaryRef subscription{{"product_id", "club"}, {"expiry_date", Now() + 1}};
    Receive(DictionaryRef{{"user_subscriptions", DictionaryRef{{"club", subscription}}}});
    PassTime(65);
    EXPECT_EQ(TakePaths("iap_subscriptions").size(), 1);
}

// Adds the subscriptions to running polls, so the tests can see both the channels that are joined
// and the polls that go with them.
class Channels : public Polls {
protected:
    void SetUp() override {
        Polls::SetUp();
        StartPolling();
        SceneNode::Create("Subscriptions")->AddComponent<SubscriptionController>();
        RunFrames(5);
    }

    // Returns whether the controller found something new in the range and sent it.
    bool LookAt(const RealmRange& range) {
        const bool hasSent = SubscriptionController::Instance().SubscribeSegments(range);
        RunFrames(3);
        return hasSent;
    }

    /// Returns the lists of segments to which the client has subscribed, and removes them from the record. Each list
    /// replaces the one before it.
    std::vector<std::string> TakeSegmentSets() {
        TakeRequests("visibility");
        std::vector<std::string> sets = TakeContents("subscribe/segment/");
        for (std::string& set : sets)
            set = set.substr(set.find('['), set.find(']') - set.find('[') + 1);
        return sets;
    }
};

TEST_F(Channels, TheStandingOnesFollowTheGroupAndAreJoinedAgainOnANewConnection) {
    EXPECT_THAT(TakeContents("global_message"),
                ElementsAre(R"(SUBSCRIBE {"world_id":1})", R"(SUBSCRIBE {"world_id":-2})"));
    EXPECT_THAT(TakeContents("visibility"),
                testing::Contains(R"(SUBSCRIBE {"replace":true,"world_id":1,"visibilities":[[1,1],[2,5]]})"));
    EXPECT_THAT(TakeSegmentSets(), ElementsAre("[11]"));

    // The server may order the client to leave a channel of group 6, although the client's own
    // group is 5. Leaving the group then ends the channel of group 5 as well.
    Receive(R"({"unsubscribe": [{"channel": "/game/subscribe/group_chat/", "parameters": {"group_id": 6}}]})");
    Receive(R"({"group_info": null})");
    RunFrames(3);
    EXPECT_THAT(TakeContents("group_chat"), ElementsAre(R"(SUBSCRIBE {"group_id":5})", R"(UNSUBSCRIBE {"group_id":6})",
                                                        R"(UNSUBSCRIBE {"group_id":5})"));
    // A set of visibilities replaces the one before it, so leaving the group sends a set without
    // the pair `[2,5]`.
    EXPECT_THAT(TakeContents("visibility"), ElementsAre(HasSubstr("[[1,1]]")));

    TakeRequests();
    SetConnected(false);
    SetConnected(true);
    // A new connection knows none of the old channels. The segments are taken from the record
    // first, and three other channels remain to be counted.
    EXPECT_THAT(TakeSegmentSets(), ElementsAre("[11]"));
    EXPECT_THAT(TakePaths("subscribe"), SizeIs(3));
}

TEST_F(Channels, ASegmentStaysUntilItHasExpiredUnwanted) {
    TakeRequests();
    EXPECT_FALSE(LookAt(RealmRange::Invalid()));
    EXPECT_TRUE(LookAt({50, 50, 0, 0}));
    EXPECT_FALSE(LookAt({50, 50, 0, 0}));
    EXPECT_THAT(TakePaths("poll_segments"), SizeIs(1));
    EXPECT_THAT(TakeSegmentSets(), ElementsAre("[11,5]"));

    PassTime(30);
    Receive(R"({"subscribe": [{"channel": "/game/subscribe/segment/", "parameters": {"segment_id": 7}}]})");
    PassTime(25);
    EXPECT_THAT(TakeContents("subscribe"), ElementsAre(R"(SUBSCRIBE {"segment_id":7})"));
    // Segment 5 was wanted first and expires first, which leaves "[11,7]". Segment 7 came 30
    // seconds later and follows. The home's segment 11 stays.
    PassTime(100);
    EXPECT_THAT(TakeSegmentSets(), ElementsAre("[11,7]", "[11]"));
}

TEST_F(Channels, ASegmentIsAskedAboutAgainOnANewConnection) {
    LookAt({50, 50, 0, 0});
    SetConnected(false);
    SetConnected(true);
    TakeRequests();
    // On an unchanged connection a second look at the same range would send nothing, as the test
    // above shows.
    LookAt({50, 50, 0, 0});
    EXPECT_THAT(TakePaths("poll_segments"), SizeIs(1)) << "nobody has told what happened there meanwhile";
}

TEST_F(Channels, ARefusedSetIsSentAgainUntilItIsTaken) {
    TakeRequests();
    answers.Set("game/subscribe/segment/", {{"success", false}});
    LookAt({50, 50, 0, 0});
    PassTime(20);
    answers.Clear();
    PassTime(20);
    // The gap doubles up to 8 seconds and stays there. The attempts come at 0, 1, 3, 7, 15 and 23
    // seconds; the last one comes after the refusals have ended at 20, and no further one follows.
    EXPECT_THAT(TakeSecondsBetween("subscribe/segment/"), ElementsAre(1, 2, 4, 8, 8));
    EXPECT_THAT(log.TakeErrors(), testing::Each(HasSubstr("Failed to subscribe to segments: Internal Server Error")));
}

TEST_F(Channels, AreJoinedOnANewConnectionThoughTheOldOneHasNotEnded) {
    OpenSocket();
    RunFrames(3);
    TakeRequests();
    // Nothing reports the old connection as lost here. The channels must be joined because the
    // socket is new, and only once.
    PelloryApplication::Instance().RestartSubscription(true);
    network.LastSocket().Open();
    RunFrames(3);
    EXPECT_THAT(TakePaths("subscribe/notices"), SizeIs(1));
}

TEST_F(Channels, TheHomesSegmentIsJoinedOnceTheCameraRests) {
    RecordingRealmScene scene;
    scene.pollRange = {50, 50, 0, 0};
    scene.glide = 1000;
    TakeRequests();
    // The home moves to another segment while the camera glides. Its channel has to wait, and a
    // single set is sent once the camera stands still.
    Send({Owned(playerId, {SiteType::USER_CITY, playerId}, {{"x", 55}, {"y", 15}, {"row_version", 2}})});
    RunFrames(3);
    EXPECT_THAT(TakeSegmentSets(), IsEmpty());
    scene.glide = 0;
    RunFrames(3);
    EXPECT_THAT(TakeSegmentSets(), SizeIs(1));
}

} // namespace
} // namespace Pellory
