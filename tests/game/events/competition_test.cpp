/*
 * Checks timed contests from schedule to reward: the phases an instance passes through, its place
 * in a sorted list, the merging of collected levels and the levels and points that a score or an
 * action earns. It also covers the cached group leaderboard and transactional observables. Server
 * answers are fed in as JSON and then read back through stores and services. Dates are relative to
 * the current time, so the order in which seconds are run matters.
 */
#include "game/core/util/transactional_observable.h"
#include "game/events/model/competitions/competition_api.h"
#include "game/events/model/competitions/competition_extension.h"
#include "game/events/model/competitions/competition_service.h"
#include "game/events/model/competitions/competition_timers.h"
#include "game/events/model/competitions/user_competition_extension.h"
#include "game/events/model/leaderboard/leaderboard_service.h"
#include "observation/prerequisites/prerequisite_set.h"
#include "runtime/sort.h"
#include "tests/game/harness/game_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

class CompetitionTest : public GameTest {
protected:
    /// Adds a run of the sample contest. The dates are in seconds from now.
    Ref<CompetitionInstance> Schedule(int id, const Dictionary<std::string, int>& dates) {
        DictionaryRef instance{{"instance_id", id}, {"competition_id", 1}};
        for (const auto& [name, seconds] : dates)
            instance.Set(name + "_date", Now() + seconds);
        Receive(DictionaryRef{{"competition_instances", DictionaryRef{{std::to_string(id), instance}}}});
        return CompetitionStore::Instance().competitionInstances.At(id);
    }

    // Builds a set with one group that asks for at least 1 under the id of the sample contest,
    // then evaluates it for the current moment.
    static bool IsMet(const char* group) {
        return FromJson<Ref<PrerequisiteSet>>(ToJson(DictionaryRef{{group, DictionaryRef{{"ge", ListRef{"1", 1}}}}}))
            ->AreMet();
    }
};

TEST_F(CompetitionTest, AnInstancePassesThroughItsPhases) {
    Schedule(12, {{"visible_start", 2},
                  {"progression_start", 10},
                  {"progression_end", 20},
                  {"cooldown_end", 30},
                  {"reward_end", 40}});
    Spy phases(CompetitionService::GetCompetitionPhaseObservable());
    // This passes visible_start at 2, so the loop looks at seconds 3, 13, 23 and 33, well inside
    // the four phases.
    RunSeconds(3);
    for (const TimerType phase : {TimerType::COMPETITION_UPCOMING, TimerType::COMPETITION,
                                  TimerType::COMPETITION_COOLDOWN, TimerType::COMPETITION_REWARD}) {
        EXPECT_EQ(CompetitionService::GetNextUpdatingTimerTracker()->GetTimerType(), phase);
        EXPECT_TRUE(IsMet("competitions_active"));
        EXPECT_EQ(IsMet("competitions_progression_active"), phase == TimerType::COMPETITION);
        // Ten seconds cross exactly one of the boundaries at 10, 20, 30 and 40. The first count
        // also covers the three seconds before the loop, so visible_start and progression_start
        // together may give just one announcement.
        for (int second = 0; second < 10; ++second)
            RunSeconds(1);
        EXPECT_EQ(phases.TakeCount(), 1) << "though no answer has changed the instance";
    }
    EXPECT_FALSE(CompetitionService::GetNextUpdatingTimerTracker());
    EXPECT_FALSE(IsMet("competitions_active"));
}

TEST_F(CompetitionTest, PhasesAreStillAnnouncedAfterARestart) {
    // The observable is requested before the stop as well, so the spy below rests on a second
    // request in the same process.
    CompetitionService::GetCompetitionPhaseObservable();
    StopApplication();
    GameTest::SetUp();
    Spy phases(CompetitionService::GetCompetitionPhaseObservable());
    Schedule(12, {{"progression_start", 3}});
    for (int second = 0; second < 6; ++second)
        RunSeconds(1);
    EXPECT_EQ(phases.TakeCount(), 1);
}

TEST_F(CompetitionTest, RunningContestsComeFirstAndEndedOnesLast) {
    // The ids run against the expected order, so a sort that moves nothing fails. Instance 4 has
    // its end ahead, 3 has no dates, 2 starts in 5 seconds and 1 ended 5 seconds ago.
    std::vector instances{Schedule(1, {{"progression_end", -5}}), Schedule(2, {{"progression_start", 5}}),
                          Schedule(3, {}), Schedule(4, {{"progression_end", 50}})};
    Sort(instances, [](const auto& a, const auto& b) { return CompetitionInstanceExtension::Compare(*a, *b); });
    for (int place = 0; place < 4; ++place)
        EXPECT_EQ(instances[place]->instanceId, 4 - place);
}

TEST_F(CompetitionTest, CollectedLevelsSurviveAnOutdatedAnswerButNotTheirInstance) {
    CompetitionStore& store = CompetitionStore::Instance();
    ReceiveGameState(R"({"competition_instances": {"12": {"instance_id": 12, "last_updated_date": 500},
                                                   "13": {"instance_id": 13, "last_updated_date": 400}}})");
    EXPECT_EQ(store.lastInstanceUpdatedDate, 500);
    CompetitionAPI::CollectRewards(12, 1, 2, {}, {}, true);
    ExpectCall("game/competition/collect_rewards/",
               {{"competition_instance_id", 12}, {"participant_id", 1}, {"level", 2}})
        .Answer(R"({"competition_progresses": {"12": {"levels_collected": [1, 2]}}})");
    // Without a level the call leaves that field out. The answer lists just level 1, but level 2
    // was already collected for this instance and has to stay.
    CompetitionAPI::CollectRewards(12, 1, std::nullopt, {}, {}, true);
    ExpectCall("game/competition/collect_rewards/", {{"competition_instance_id", 12}, {"participant_id", 1}})
        .Answer(R"({"competition_progresses": {"12": {"levels_collected": [1]}}})");
    EXPECT_THAT(store.competitionProgresses.At(12)->levelsCollected, ElementsAre(1, 2));
    Receive(R"({"competition_progresses": {"12": {"participant_id": 5, "levels_collected": []}}})");
    EXPECT_EQ(store.competitionProgresses.At(12)->participantId, 5) << "another crew, which has yet to collect";

    // The tracker is fetched while the instance is still in the store, since the removal below
    // takes away the way to it.
    const auto tracker = CompetitionInstanceExtension::GetTimerTracker(*store.competitionInstances.At(12));
    Receive(R"({"competition_instances": {"12": null}})");
    EXPECT_TRUE(store.competitionProgresses.IsEmpty());
    EXPECT_EQ(tracker->State(), TimerState::STATE_CLEANED);
}

TEST_F(CompetitionTest, StarTiersAreReachedGroupByGroup) {
    // Level 2 is in reward group 7, levels 1 and 3 are in no group, and level 4 has the threshold
    // type of the leaderboard levels.
    ReceiveTables(
        R"({"competitions": {"1": {"id": 1, "properties": {"reward_groups": {"1": [{"id": 7, "levels": [2]}]}},
        "rewards": {"1": [{"level": 3, "threshold_type": 1, "threshold_min": 500},
                          {"level": 2, "threshold_type": 1, "threshold_min": 200},
                          {"level": 1, "threshold_type": 1, "threshold_min": 100},
                          {"level": 4, "threshold_type": 2, "threshold_min": 900}]}}}})");
    Schedule(12, {});
    const auto userCompetition =
        FromJson<Ref<UserCompetition>>(R"({"competition_instance_id": 12, "class_id": 1, "progress": {"score": 300}})");
    auto rewardData = UserCompetitionExtension::GetParticipantRewardData(*userCompetition);
    // A score of 300 passes the 200 of level 2, yet that level isn't completed: level 3 at 500
    // comes before group 7 and is still open.
    EXPECT_THAT(rewardData.completedFixedLevels.Keys(), ElementsAre(1));
    EXPECT_EQ(rewardData.lowestIncompleteFixedLevel->level, 3);
    EXPECT_EQ(rewardData.leaderboardLevels.size(), 1u);
    EXPECT_FALSE(rewardData.isAtMaxFixedLevel);

    userCompetition->progress->score = 500;
    rewardData = UserCompetitionExtension::GetParticipantRewardData(*userCompetition);
    // At 500 level 3 is done, which opens group 7, so level 2 follows at once and stands last.
    EXPECT_THAT(rewardData.completedFixedLevels.Keys(), ElementsAre(1, 3, 2));
    EXPECT_TRUE(rewardData.isAtMaxFixedLevel);
}

TEST(CompetitionPoints, AnUnreadableScoreCountsAsNoneAndIsLogged) {
    LogCapture log;
    const auto userCompetition =
        FromJson<Ref<UserCompetition>>(R"({"class_id": 3, "progress": {"score": "lots", "rank": 2}})");
    EXPECT_EQ(userCompetition->progress->score, 0);
    EXPECT_EQ(userCompetition->progress->rank, 2);
    EXPECT_EQ(log.TakeErrors().size(), 1u);
}

TEST(CompetitionPoints, AnUnreadableMultiplierCountsAsOne) {
    const auto competition = FromJson<Ref<Competition>>(R"({"score_views": {"7": {"points": 5}}})");
    // Points are 5 times the multiplier. A plus sign and thousands separators are accepted, so
    // 1,000.00 gives 5000, and a trailing minus makes 2- count as -2. Plain words, fractions and
    // numbers too large for an int fall back to 1.
    const std::pair<const char*, int> cases[] = {{"3", 15}, {" +1,000.00 ", 5000}, {"2-", -10}, {"abc", 5}, {"2.5", 5},
                                                 {"", 5},   {"99999999999", 5}};
    LogCapture log;
    CompetitionAction action;
    action.actionHookType = 7;
    for (const auto& [text, points] : cases) {
        action.points = text;
        EXPECT_EQ(CompetitionActionExtension::GetPoints(action, *competition), points) << text;
    }
    EXPECT_EQ(log.TakeErrors().size(), 4u);
}

TEST_F(CompetitionTest, TheGroupLeaderboardIsCachedForAMinuteInEachScope) {
    // Counts how often the success callback runs for one request. A cached answer is delivered
    // first and the server's follows, so a hit gives 2, and the call is made either way.
    const auto countSuccesses = [this](bool global, bool force) {
        Outcome<Ref<LeaderboardPacket>> outcome;
        LeaderboardService::GetCachedGroupStatusLeaderboard(global, outcome.Success(), {}, force, true);
        ExpectCall("game/leaderboard/get_group_status_leaderboard/", {{"use_global_rank", global}})
            .Answer(R"({"group_status_leaderboard_user_info": {"rank": 4}})");
        EXPECT_EQ(outcome.answer->groupStatusLeaderboardUserInfo->rank, 4);
        return outcome.successes;
    };
    EXPECT_EQ(countSuccesses(false, true), 1);
    RunSeconds(30);
    EXPECT_EQ(countSuccesses(false, false), 2);
    EXPECT_EQ(countSuccesses(false, true), 1);
    EXPECT_EQ(countSuccesses(true, false), 1);
    RunSeconds(61);
    EXPECT_EQ(countSuccesses(false, false), 1);
}

TEST(TransactionalObservable, ACommitDeliversOnlyTheLastRequestAndAFakeOneNothing) {
    TransactionalObservable<int> observable;
    std::vector<int> receivedValues;
    observable.Observe([&](int value) { receivedValues.push_back(value); });
    // The first pass commits for real and delivers 2 but not 1. The second is fake and drops both.
    // A second begin inside an open transaction is refused, hence the false.
    for (const bool fake : {false, true}) {
        EXPECT_TRUE(observable.BeginTransaction());
        observable.NotifyObservers(1);
        observable.NotifyObserversSafe(2);
        EXPECT_FALSE(observable.BeginTransaction());
        observable.CommitTransaction(fake);
    }
    observable.BeginTransaction();
    observable.CommitTransaction();
    observable.NotifyObservers(3);
    EXPECT_THAT(receivedValues, ElementsAre(2, 3));
    EXPECT_EQ(observable.TransactionCount(), 2u);
}

} // namespace
} // namespace Pellory
