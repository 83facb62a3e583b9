/*
 * Plays through errands, daily rewards and contests on a test server, where time passes as the
 * tests move it on. Each fixture wraps the requests of one feature, so that a test reads as a
 * series of client calls whose replies or saved data are then checked. Where a situation would
 * take long to reach by playing, the test writes it straight into the saved state, for instance
 * points in a contest. What is due by then, such as prizes that nobody collected, is worked off by
 * RunDueEvents, so long waits are followed by that call before the saved data is read.
 */
#include "localserver/cast/deeds.h"
#include "localserver/core/world.h"
#include "localserver/events/contests.h"
#include "localserver/story/quest_run.h"
#include "tests/localserver/game_fixture.h"

#include <gmock/gmock.h>

namespace LocalServer {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// User ids of neighbours. The player of the fixture has the id 1, which many tests below write
// out.
constexpr int hazel = 900001, basil = 900005;

class LocalServerEvents : public LocalServerGame {
protected:
    // This runs after the base class has made the server and before the test body. A test that
    // needs a locked feature must lower the level again itself.
    LocalServerEvents() { server.SetLivingRoom(2); }
};

class LocalServerErrands : public LocalServerEvents {
protected:
    // A refusal is not thrown: it comes back as an ordinary answer, which is why the tests search
    // its text for the message.
    Value Call(const std::string& path, const DictionaryRef& parameters = {}) {
        return Post("duration_quests/" + path + "/", parameters);
    }
    // The replies to starting and refreshing carry the lists too, so this reads the state after an
    // action without another request.
    static ListRef QuestsOf(const Value& answer, const char* pool = "city_quests") {
        return answer.Get("duration_quests").Get(pool).AsList();
    }
};

TEST_F(LocalServerErrands, ErrandsTakeASlotAndTheirTimeAndArePaidOnce) {
    const ListRef offer = QuestsOf(Call("get_city_quests"));
    ASSERT_EQ(offer.Count(), 4);
    // Picks an errand by its place in the first offer. Later replies may have another order, so
    // the tests stick to these ids.
    const auto one = [&](int index) { return DictionaryRef{{"quest_instance_id", offer[index].Get("id")}}; };
    Call("start_city_quest", one(0));
    // Starting the same errand twice must answer like the first time, so that a client can repeat
    // a request whose reply it has lost.
    EXPECT_FALSE(QuestsOf(Call("start_city_quest", one(0)))[0].Get("start_date").IsNull()) << "sent again";
    // Errands under way are sorted by their end. Errand 3 was started after errand 0 but ends
    // sooner, so it moves to the front.
    EXPECT_EQ(QuestsOf(Call("start_city_quest", one(3)))[0].Get("id"), offer[3].Get("id")) << "which ends first";
    // Errands 0 and 3 now fill both slots, so a third start is refused.
    EXPECT_THAT(Call("start_city_quest", one(2)).ToString(), HasSubstr("2 errands at the same time"));
    EXPECT_THAT(Call("collect_city_quest", one(0)).ToString(), HasSubstr("when the errand is finished"));
    // Errand 2 was never started, and gets the same refusal as one that is still under way.
    EXPECT_THAT(Call("collect_city_quest", one(2)).ToString(), HasSubstr("when the errand is finished"));
    Wait(offer[0].Get("duration").As<int>());
    EXPECT_EQ(Call("collect_city_quest", one(0)).Get("collected_rewards"), offer[0].Get("rewards"));
    // Unlike a repeated start, a repeated collection is refused, because the errand is gone once
    // it has been paid.
    EXPECT_THAT(Call("collect_city_quest", one(0)).ToString(), HasSubstr("no longer available"));
}

TEST_F(LocalServerErrands, TheOfferIsRenewedInTimeOrForAFewVideosButNotWhatIsUnderWay) {
    const ListRef offer = QuestsOf(Call("get_city_quests"));
    Call("start_city_quest", {{"quest_instance_id", offer[3].Get("id")}});
    // The errand under way must come first and must be the only one of its kind, so a renewal may
    // not offer the same errand again. The second place is compared with offer[0], because that is
    // what would stand there if the other errands had just moved down behind the running one.
    const auto renewed = [&](const Value& answer) {
        const ListRef quests = QuestsOf(answer);
        const auto isTheSame = [&](const Value& quest) { return quest.Get("quest_id") == offer[3].Get("quest_id"); };
        return quests.Count() == 4 && quests[0].Get("id") == offer[3].Get("id") && quests[1] != offer[0] &&
               std::ranges::count_if(quests, isTheSame) == 1;
    };
    // Each round is compared with the very first offer, not with the one before it. Three videos
    // are allowed, and the fourth is refused.
    for (int video = 0; video < 3; ++video)
        EXPECT_TRUE(renewed(Call("refresh_city_quests_with_rewarded_video")));
    EXPECT_THAT(Call("refresh_city_quests_with_rewarded_video").ToString(),
                HasSubstr("more errands by watching videos"));
    // After 300 seconds the offer is renewed without a video, and the allowance of videos starts
    // afresh, as the last check shows. The started errand is still in the list, although nobody
    // has collected it.
    Wait(300);
    EXPECT_TRUE(renewed(Call("get_quests")));
    EXPECT_TRUE(renewed(Call("refresh_city_quests_with_rewarded_video")));
}

TEST_F(LocalServerErrands, ARenewedOfferHasNothingOfTheFormer) {
    server.JoinCrew(1);
    const ListRef former = QuestsOf(Call("get_quests"), "clan_quests");
    Wait(300);
    for (const Value& errand : QuestsOf(Call("get_quests"), "clan_quests")) {
        // Compares quest_id, the kind of errand, and not id, which names a single offered errand
        // and would say nothing about repeated kinds.
        const auto isTheSame = [&](const Value& other) { return other.Get("quest_id") == errand.Get("quest_id"); };
        EXPECT_TRUE(std::ranges::none_of(former, isTheSame)) << errand.ToString();
    }
}

TEST_F(LocalServerErrands, ACrewsErrandsAreForItsMembersAndNoneBeforeTheyUnfold) {
    // Without a crew the request is refused whatever the id is, so an invented one will do.
    EXPECT_THAT(Call("start_clan_quest", {{"quest_instance_id", 1}}).ToString(), HasSubstr("Join a Crew"));
    server.JoinCrew(1);
    const ListRef offer = QuestsOf(Call("get_clan_quests"), "clan_quests");
    // The id is valid, but it belongs to the crew's pool, and the request for the city's errands
    // must not find it there.
    EXPECT_THAT(Call("start_city_quest", {{"quest_instance_id", offer[0].Get("id")}}).ToString(),
                HasSubstr("no longer available"));
    Call("start_clan_quest", {{"quest_instance_id", offer[0].Get("id")}});
    // The level is checked at each start, not just when the offer is made: the offer stays the
    // same here, and a second start from it is now refused.
    server.SetLivingRoom(1);
    EXPECT_THAT(Call("start_clan_quest", {{"quest_instance_id", offer[1].Get("id")}}).ToString(),
                HasSubstr("haven't unlocked"));
}

// Tells whether a reward was paid. A refused request has no "collected_rewards", so null stands
// for "nothing today". The tests of days have no fixture, hence the server and the player as
// parameters.
bool CollectsDailyReward(TestServer& server, const TestPlayer& player) {
    const Reply reply =
        server.Post("game/check_in/collect_user_check_in_reward", {{"include_rewards", false}}, player.accessToken);
    return !Json::Parse(reply.body).Get("collected_rewards").IsNull();
}

TEST(LocalServerDays, BeginAtMidnightWhereThePlayerIs) {
    // The offset of two hours makes this 23:50 for the player, ten minutes before their midnight,
    // while it is still far from midnight in UTC. The clock is declared before the server so that
    // the server starts at this time.
    ManualClock clock(DateTime(2026, 3, 1, 21, 50), TimeSpan::FromHours(2));
    TestServer server;
    const TestPlayer player = server.CreatePlayer();
    const auto collects = [&] { return CollectsDailyReward(server, player); };
    const auto nextDay = [&] { return server.Saved("check_in_reward_status.next_check_in_day"); };
    EXPECT_TRUE(collects());
    EXPECT_FALSE(collects());
    // Now it is 23:59:59 for the player. The new day's reward is already granted one second early.
    clock.AdvanceSeconds(600 - 1);
    EXPECT_TRUE(collects()) << "the client's clock is not exact";
    // At 00:00:04 the new day has really begun, but its reward was the one collected five seconds
    // ago.
    clock.AdvanceSeconds(5);
    EXPECT_FALSE(collects()) << "that was today's";
    // Two rewards have been collected, so the third is next. Nine days without a visit neither
    // skip it nor start the series again.
    clock.Advance(TimeSpan::FromDays(9));
    EXPECT_EQ(nextDay(), 3) << "it waits";
    // Collects rewards 3 to 7, one a day. After the seventh the count returns to 1.
    for (int day = 3; day <= 7; ++day) {
        EXPECT_TRUE(collects());
        clock.Advance(TimeSpan::FromDays(1));
    }
    EXPECT_EQ(nextDay(), 1) << "after the last";
}

TEST(LocalServerDays, AreNotLostByAClockThatWasAhead) {
    const DateTime evening(2026, 3, 1, 18);
    // 18:00 plus eight hours is 02:00 on March 2.
    ManualClock clock(evening.AddSeconds(8 * 3600));
    TestServer server;
    server.SetBeginning({.livingRoom = 2});
    const TestPlayer player = server.CreatePlayer();
    EXPECT_TRUE(CollectsDailyReward(server, player));
    // The clock is wrong: it is eight hours ahead, and already shows March 2. The player has also finished the daily
    // chores of that day.
    const auto midnight = static_cast<int64_t>(DateTime(2026, 3, 2).ToUnixSeconds());
    // Format turns doubled braces into single ones and fills in {0} and {1}. The chores thus begin
    // at midnight and end 8000 seconds later, at 02:13:20 on March 2.
    server.ChangePlayer(
        Format(R"({{"story_quests": {{"results": {{"2": {{"last_started_date": {0}, "last_ended_date": {1}}}}}}}}})",
               midnight, midnight + 8000));
    clock.SetUtcNow(evening);
    // Gives the server a turn while the clock shows March 1 again, before the day passes.
    // Otherwise the next thing it handled would already be at 18:00 on March 2.
    server.RunDueEvents();
    clock.Advance(TimeSpan::FromDays(1));
    // It is March 2 for the second time. What was collected and finished under the wrong clock
    // must not use up this day, neither for the reward nor for the chores.
    EXPECT_TRUE(CollectsDailyReward(server, player));
    const DictionaryRef chores{{"quest_id", 2}, {"entity_type", "USER"}, {"entity_id", player.userId}};
    EXPECT_EQ(server.Post("game/quests/start_story_quest/", chores, player.accessToken).status, 200);
}

/// The first run of each contest has the same id as the contest. In a new world, contest 1 begins in a minute, 2 and 3
/// are running, and 4 has ended.
class LocalServerContests : public LocalServerEvents {
protected:
    DictionaryRef Poll() {
        // The client names the contests it already knows. 1 exists in a new world, and 77 is one
        // for which the tests expect no data.
        return Post("poll/competitions/", {{"existing_competition_instance_ids", Json::Parse("[1, 77]")}})
            .AsDictionary();
    }
    Value Standing(const char* run) { return Poll().At("competition_progresses").Get(run); }
    // Without a level, the request asks for whatever can be collected at that moment, including
    // the prize for the rank.
    Value CollectPrizes(int run, std::optional<int> level = {}, int participantId = 1) {
        // The const holds for the reference, not for the dictionary behind it, so the level can
        // still be added below.
        const DictionaryRef parameters{{"competition_instance_id", run}, {"participant_id", participantId}};
        if (level)
            parameters["level"] = *level;
        return Post("competition/collect_rewards/", parameters);
    }
    ListRef Leaderboard(int run) {
        return Post("competition/get_leaderboard/",
                    {{"competition_instance_id", run}, {"class_id", 1}, {"division_id", 1}, {"leaderboard_type", 0}})
            .Get("response")
            .Get("leaderboard")
            .AsList();
    }
    // Takes the first errand on offer from start to payment. The wait of 300 seconds also carries
    // contest 1 past its beginning, which is a minute after the world is made, so that the payment
    // earns points there. The reply is kept in lastDeed because it reports the new standing.
    void FinishErrand() {
        const Value errands = Post("duration_quests/get_city_quests/", {});
        const Value id = errands.Get("duration_quests").Get("city_quests").AsList()[0].Get("id");
        Post("duration_quests/start_city_quest/", {{"quest_instance_id", id}});
        Wait(300);
        lastDeed = Post("duration_quests/collect_city_quest/", {{"quest_instance_id", id}});
    }
    void SetPointsOf(int userId, int run, int points) {
        server.WithState([&](State& state) { SetPointsInContest({state, userId}, run, points); });
    }
    /// Starts the story at its task to collect a prize.
    void StartTaskToCollectPrize() {
        server.WithState([](State& state) {
            // The row belongs to tables that others read as well, so the changed starting stage
            // goes into a copy.
            const DictionaryRef story = World::RequireRow("story_quests", 40).AsDictionary().Clone();
            story["starting_stage_id"] = 4002;
            QuestRun::Start({state, 1}, story);
        });
    }
    // As text, so that a test can look for the number of a task anywhere in it.
    std::string ProgressOfTasks() { return server.Saved("story_quests.stage_instance_progressions").ToString(); }

    Value lastDeed;
};

TEST_F(LocalServerContests, DeedsEarnPointsStarsAndARankAndAnEndedContestReturns) {
    DictionaryRef answer = Poll();
    EXPECT_TRUE(answer.At("competition_instances").Get("77").IsNull());
    EXPECT_FALSE(answer.At("competition_instances").Get("1").IsNull());
    FinishErrand();
    EXPECT_EQ(lastDeed.Get("competition_progresses").Get("1").Get("progress").Get("score"), 30);
    // The 30 points from the errand do not reach level 1 yet.
    EXPECT_THAT(CollectPrizes(1, 1).ToString(), HasSubstr("can't collect"));
    SetPointsOf(1, 1, 160);
    SetPointsOf(hazel, 1, 200);
    EXPECT_EQ(Standing("1").Get("progress").Get("rank"), 2);
    EXPECT_EQ(Leaderboard(1)[0].Get("participant_name"), "Hazel");
    EXPECT_TRUE(Leaderboard(1)[1].Get("is_own_participant").As<bool>());
    SetPointsOf(basil, 1, 200);
    EXPECT_EQ(Leaderboard(1)[1].Get("rank"), 1) << "whoever has as many points shares the place";
    // Takes Basil out of the lead again, so that the player ends the contest in second place,
    // behind Hazel alone.
    SetPointsOf(basil, 1, 0);

    EXPECT_EQ(CollectPrizes(1, 1).Get("collected_rewards").AsList().Count(), 1);
    // A repeated request is answered with an empty list instead of an error, and pays nothing
    // more.
    EXPECT_TRUE(CollectPrizes(1, 1).Get("collected_rewards").AsList().IsEmpty()) << "sent again";
    EXPECT_THAT(CollectPrizes(1, 1, hazel).ToString(), HasSubstr("aren't taking part"));
    // With the 300 seconds of the errand, 700 have passed, and contest 1 has ended. Level 1 is
    // already collected, so level 2 and the prize for the rank, 7, remain.
    Wait(400);
    EXPECT_EQ(Standing("1").Get("uncollected_levels").ToString(), "[2,7]") << "now that it has ended, for the rank too";
    EXPECT_EQ(CollectPrizes(1).Get("competition_progresses").Get("1").Get("levels_collected").ToString(), "[1,2,7]");
    // After another 900 seconds the time for collecting is over as well. The contest has returned
    // as run 101: each further run adds 100 to the id.
    Wait(900);
    EXPECT_THAT(CollectPrizes(1).ToString(), HasSubstr("is over"));
    EXPECT_FALSE(Poll().At("competition_instances").Get("101").IsNull());
}

TEST_F(LocalServerContests, WhatWasEarnedComesByItselfAlsoAWeekLater) {
    server.ChangePlayer(R"({"bank_account": {"points": 500}})");
    // The invitation is for contest 3, in which the player earns no points here. So it is left
    // unused, and a later letter can say that it still counts.
    Post("purchase/buy_local_store_product/", {{"product_id", "pellory.ball_invitation"}, {"product_count", 1}});
    StartTaskToCollectPrize();
    SetPointsOf(1, 1, 60);
    // Adds points of a player who no longer exists, before those of the others. The others must still get their prizes.
    server.WithState([](State& state) {
        const DictionaryRef points = state.Document("contest_points", 1);
        // This must be taken out before Clear empties the dictionary. Putting it back last places
        // the missing player first.
        const Value own = points.Get("1");
        points.Clear();
        points["77"] = DictionaryRef{{"77", 60}};
        points["1"] = own;
    });
    const auto coins = [&] { return server.Saved("resources.1.amount").As<int>(); };
    const int before = coins();
    // The week passes in one leap, without a turn for the server in between, as when it was
    // switched off.
    Wait(7 * 86'400);
    server.RunDueEvents();
    EXPECT_EQ(coins(), before + 100);
    EXPECT_THAT(ProgressOfTasks(), HasSubstr("40021"));
    std::vector<std::string> letters;
    for (const Value& mail : server.Saved("mails").AsList())
        letters.push_back(mail.Get("data").Get("message").AsText());
    EXPECT_THAT(letters, testing::Contains(HasSubstr("Coins")));
    EXPECT_THAT(letters, testing::Contains(HasSubstr("also valid for the next ball")));
    const DictionaryRef balls = Poll().At("competition_progresses").AsDictionary();
    // After a week the number of the current ball is not known here. The ids of its runs are 3,
    // 103, 203 and so on, so the remainder by 100 finds them.
    EXPECT_TRUE(std::ranges::any_of(
        balls, [](const auto& run) { return std::stoi(run.key) % 100 == 3 && run.value.Get("state") == Value(0); }));
    // In two hours several balls come and go, one every 15 minutes, without the player. The number
    // of letters must stay the same.
    for (int half = 0; half < 4; ++half) {
        Wait(1800);
        server.RunDueEvents();
    }
    EXPECT_EQ(server.Saved("mails").AsList().Count(), letters.size())
        << "said once, and not of each ball that is missed";
}

TEST_F(LocalServerContests, WhoeverLeavesForGoodKeepsNobodyFromTheFirstPlace) {
    const TestPlayer other = server.CreatePlayer();
    server.SetLivingRoom(2, other.userId);
    SetPointsOf(other.userId, 3, 500);
    SetPointsOf(player.userId, 3, 10);
    Post("account_deletion/request_user_account_deletion/", {}, other);
    // A deed that is still counted after the deletion must not bring the player back into the
    // leaderboard.
    server.WithState([&](State& state) { CountForContests({state, other.userId}, "bring_something_home"); });
    EXPECT_EQ(Leaderboard(3)[0].Get("participant_id"), player.userId);

    const TestPlayer winner = server.CreatePlayer();
    SetPointsOf(winner.userId, 1, 500);
    SetPointsOf(player.userId, 1, 10);
    // Here the deletion comes after contest 1 has ended, so the winner keeps the first place,
    // unlike in contest 3, which was still running.
    Wait(700);
    Post("account_deletion/request_user_account_deletion/", {}, winner);
    EXPECT_EQ(Leaderboard(1)[0].Get("participant_id"), winner.userId) << "it has ended, and prizes go by its places";
}

TEST_F(LocalServerContests, OnlyGuestsWithAnInvitationCollect) {
    SetPointsOf(1, 3, 200);
    // The points are counted without an invitation, but they open no prize. Buying one later opens
    // levels 1 and 2 at once, and the reply to the purchase already says so.
    EXPECT_TRUE(Standing("3").Get("uncollected_levels").AsList().IsEmpty());
    server.ChangePlayer(R"({"bank_account": {"points": 500}})");
    const auto buyInvitation = [&] {
        return Post("purchase/buy_local_store_product/",
                    {{"product_id", "pellory.ball_invitation"}, {"product_count", 1}});
    };
    EXPECT_EQ(buyInvitation().Get("competition_progresses").Get("3").Get("uncollected_levels").ToString(), "[1,2]");

    // Balls are contests with invitations. A new one begins every 15 minutes, but the player buys an invitation every
    // 10 minutes. So in the end, they have invitations to all planned balls.
    std::string answers;
    // Any of the eight purchases may be the first to be refused, so the replies are joined and
    // searched together.
    for (int next = 0; next < 8; ++next) {
        Wait(600);
        answers += buyInvitation().ToString();
    }
    EXPECT_THAT(answers, HasSubstr("invitations to all planned balls"));
}

TEST_F(LocalServerContests, ABallThatHasBroughtNothingIsNotLockedOnceItIsOver) {
    EXPECT_EQ(Standing("3").Get("global_collect_unlocked"), false);
    Wait(300);
    EXPECT_EQ(Standing("3").Get("global_collect_unlocked"), true);
}

TEST_F(LocalServerContests, ACrewCompetesAsOneAndSeesWhoDidWhat) {
    EXPECT_TRUE(Standing("4").Get("participant_id").IsNull());
    server.FoundCrew(player);
    // With 500 points this crew would lead, so the leaderboard below also proves that it is gone.
    SetPointsOf(1, 4, 500);
    server.JoinCrew(1); // This disbands the player's own crew, which then has no place in the leaderboard.
    SetPointsOf(1, 4, 50);
    SetPointsOf(hazel, 4, 90);
    SetPointsOf(basil, 4, 100);
    // Crew 1 has the player's 50 and Hazel's 90. Basil's 100 count for crew 2.
    EXPECT_EQ(Standing("4").Get("progress").Get("score"), 140);
    EXPECT_EQ(Leaderboard(4)[0].Get("group_tag"), "OWL");
    const auto contributions = [&](int crew) {
        return Post("competition/get_participant_contributions/",
                    {{"competition_instance_id", 4}, {"participant_id", crew}, {"contribution_scope", 0}});
    };
    // The list is sorted by amount, so the player's 50 come second, after Hazel's 90.
    EXPECT_EQ(contributions(1).Get("leaderboard").AsList()[1].Get("amount"), 50);
    EXPECT_THAT(contributions(2).ToString(), HasSubstr("your own Crew"));
    server.JoinCrew(2);
    EXPECT_EQ(Standing("4").Get("progress").Get("score"), 100) << "what was done for another crew stays behind";
    // The score of crew 1 still includes the 50 points of the player who has just left it.
    EXPECT_EQ(Leaderboard(4)[0].Get("score"), 140) << "it has ended, and the crew's prizes depend on its score";

    const auto letters = [&] { return server.Saved("mails").AsList().Count(); };
    const int before = letters(), coins = server.Saved("resources.2.amount").As<int>();
    // The task must stay unfinished: a prize that the player had no part in earning pays out, but
    // does not count as collecting one.
    StartTaskToCollectPrize();
    Wait(900);
    server.RunDueEvents();
    EXPECT_GT(server.Saved("resources.2.amount").As<int>(), coins) << "a crew's prize is for everybody";
    EXPECT_EQ(letters(), before) << "but no news for those who had no part in it";
    EXPECT_THAT(ProgressOfTasks(), Not(HasSubstr("40021")));
}

TEST_F(LocalServerContests, AHomeIsJudgedAsItStands) {
    // The client sends the status that it shows, as JSON within a JSON string. The server compares
    // it with its own figure and refuses the home if they differ.
    const auto submit = [&](int status) {
        return Post("equipment/land/snapshot",
                    {{"expected_attribute_group_map", Json::Write(DictionaryRef{{"status", status}})}});
    };
    EXPECT_THAT(submit(-1).ToString(), HasSubstr("has changed"));
    int status = 0;
    // The test doesn't know the status of the home, so it tries one number after another until one
    // is accepted. Refused attempts leave no score, and the limit ends the loop if no number fits.
    while (submit(status).Get("competition_progresses").IsNull() && status < 1000)
        ++status;
    EXPECT_GT(status, 0);
    EXPECT_EQ(Standing("2").Get("progress").Get("score"), status);
    Wait(600);
    EXPECT_THAT(submit(status).ToString(), HasSubstr("isn't running"));
}

TEST(LocalServerCast, NeighboursEarnPointsInContestsAndShowTheirHomes) {
    const ManualClock clock;
    TestServer server({.isQuiet = false});
    server.SetBeginning({.livingRoom = 2});
    server.CreatePlayer();
    // Reports player 1 as playing for the whole test, though no client is connected.
    server.WithState([](State& state) { state.playingUsers = [] { return std::set{1}; }; });
    // Five minutes in small steps, so that the neighbours have several turns, and some of them
    // after contest 1 has begun.
    for (int turn = 0; turn < 10; ++turn)
        server.AdvanceClock(TimeSpan::FromSeconds(30));
    const auto competitors = [&](int run) {
        int count = 0;
        server.WithState([&](State& state) {
            // Adds the result of the comparison, which is 1 for a neighbour with points and 0 for
            // one without.
            for (const Player& each : AllNeighbours(state))
                count += PointsInContest(each, run) > 0;
        });
        return count;
    };
    EXPECT_GT(competitors(1), 3) << "by going out";
    EXPECT_GT(competitors(2), 3) << "by submitting their homes";
}

} // namespace
} // namespace LocalServer
