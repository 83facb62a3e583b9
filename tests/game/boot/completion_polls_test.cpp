/*
 * Checks the polls that ask the server for a result when a timer, march, combat or contest should
 * have ended. A test feeds rows to the stores with Receive or Send, sets the answers that polls
 * will get, lets time pass, and then takes the calls that were sent to compare their paths,
 * contents and distances in seconds. Taking calls removes them, so each check sees only what came
 * after the last. The helpers build the rows, with dates that count from the moment they are
 * called.
 */
#include "game/core/stores/time_sync_store.h"
#include "runtime/random.h"
#include "tests/game/boot/poll_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class CompletionPollTest : public PollTest {
protected:
    // Builds an update for one row, as a table that holds the record under its id. A null record
    // stands for a row that is gone.
    static DictionaryRef Row(const char* table, int id, const Value& record) {
        return {{table, DictionaryRef{{std::to_string(id), record}}}};
    }

    // Writes into the first dictionary itself and returns it. Keys are replaced whole, not merged
    // deeper, so two rows of the same table cannot be combined this way.
    static DictionaryRef Merged(const DictionaryRef& first, const DictionaryRef& second) {
        for (const auto& [key, value] : second)
            first.Set(key, value);
        return first;
    }

    /// Adds the dates of a timer that ends in five seconds to `members`.
    static DictionaryRef WithFiveSecondTimer(const DictionaryRef& members) {
        return Merged(members, {{"start_date", Now()}, {"completion_date", Now() + 5}});
    }

    // The row version follows the level, so that a land with a higher level also counts as the
    // newer row.
    static DictionaryRef Land(int level, const Value& construction) {
        const DictionaryRef land{
            {"land_id", 1}, {"state", 600}, {"building_id", 1}, {"building_level", level}, {"row_version", level}};
        return Merged(Row("user_lands", 1, land), Row("constructions", 1, construction));
    }

    static DictionaryRef Hero(int tier, const Value& timer) {
        const DictionaryRef hero{{"hero_type", 1}, {"active", true}, {"hero_tier", tier}, {"level", 1}};
        return Merged(Row("user_heroes", 1, hero), {{"hero_tier_timer", timer}});
    }

    // The seconds serve as the update stamp too, so Errands(5000) is newer than Errands(5) as well
    // as due later.
    static DictionaryRef Errands(int seconds) {
        const DictionaryRef update{{"next_refresh", Now() + seconds}};
        return {{"duration_quests", DictionaryRef{{"last_updated", seconds}, {"city_quest_update", update}}}};
    }

    // The march sets out now and arrives where it is going after this many seconds, with no time
    // spent waiting at either end.
    static DictionaryRef MarchUnderWay(int ownerId, int id, int seconds) {
        return Owned(ownerId, {MarchType::USER_REUSABLE, id},
                     {{"departure_time", Now()},
                      {"source_time", Now()},
                      {"destination_time", Now() + seconds},
                      {"arrival_time", Now() + seconds}});
    }

    // The combat lasts 500 seconds, longer than the test that uses it, and takes place at the site
    // with id 8.
    static DictionaryRef Combat(int ownerId, int id) {
        return Owned(ownerId, {ActivityType::COMBAT, id},
                     {{"start_time", Now()},
                      {"end_time", Now() + 500},
                      {"description", ",,,"},
                      {"site_object_type", 101},
                      {"site_object_id", 8}});
    }
};

TEST_F(CompletionPollTest, AFinishedTimerIsPolledWithABackOffUntilTheStoreShowsItsResult) {
    struct Case {
        const char* path;
        // A function, because the timer has to start when its case runs and not when the table is
        // built. The results can be built early, as the only date in them lies 5000 seconds ahead.
        std::function<DictionaryRef()> start;
        DictionaryRef result;
    };
    const Case cases[] = {
        {"game/city/poll_land/", [] { return Land(1, WithFiveSecondTimer({{"land_id", 1}, {"level", 2}})); },
         Land(2, nullptr)},
        {"game/poll/research/",
         [] {
             return DictionaryRef{{"researches", ListRef{WithFiveSecondTimer({{"research_id", 101}, {"level", 1}})}}};
         },
         Merged(Row("user_requirements", 101, DictionaryRef{{"requirement_id", 101}, {"level", 1}}),
                {{"researches", ListRef()}})},
        {"game/hero/gamestate/", [] { return Hero(1, WithFiveSecondTimer({{"hero_type", 1}, {"expected_value", 2}})); },
         Hero(2, nullptr)},
        // In this case, the hero was hurt again after the healing has ended. So the health is less than the timer
        // promised.
        {"game/hero/gamestate/",
         [] { return Row("hero_healing_timers", 1, WithFiveSecondTimer({{"hero_type", 1}, {"expected_value", 200}})); },
         Merged(Row("user_heroes", 1, DictionaryRef{{"hero_type", 1}, {"health", 150}}),
                Row("hero_healing_timers", 1, nullptr))},
        {"game/duration_quests/get_city_quests/", [] { return Errands(5); }, Errands(5000)},
    };
    StartPolling();
    for (const auto& [path, start, result] : cases) {
        SCOPED_TRACE(path);
        Receive(start());
        // The timer still has two seconds to go, so a poll now would be too early.
        PassTime(3);
        EXPECT_THAT(TakePaths(path), IsEmpty());
        const size_t callsBefore = network.transfers.size();
        // Moves in small steps up to the first poll, so that the times below count from it and not
        // from the end of the timer.
        for (int step = 0; step < 40 && network.transfers.size() == callsBefore; ++step)
            PassTime(0.1);
        PassTime(2);
        // With polls at 0, 1, 3 and 7 seconds, the first two find the timer unchanged, the third
        // is refused here, and the fourth gets the result set 5 seconds after the first.
        answers.Set(path, {{"exception", "Busy"}});
        PassTime(3);
        answers.Set(path, result);
        PassTime(30);
        // A fifth poll would have come after 8 more seconds, well within the 30. Its absence shows
        // that the result ended the series, while the refusal only lengthened it like an
        // unfinished answer.
        EXPECT_THAT(TakeSecondsBetween(path), ElementsAre(1, 2, 4));
        EXPECT_THAT(log.TakeErrors(), Contains(HasSubstr("Busy")));
    }
}

TEST_F(CompletionPollTest, AHealThatTheServerEndsLateIsAskedAboutByOnePollAtATime) {
    const char* path = "game/hero/gamestate/";
    // Heals a hero, and lets this many seconds pass. Meanwhile, answers to other calls arrive, which also contain the
    // timer and the server's time in whole seconds.
    const auto heal = [&](double seconds) {
        const DictionaryRef timer =
            Row("hero_healing_timers", 1, WithFiveSecondTimer({{"hero_type", 1}, {"expected_value", 200}}));
        // The server keeps returning the unfinished timer, so a poll never settles the matter.
        answers.Set(path, timer);
        for (double passed = 0; passed < seconds; passed += 0.4) {
            // Merged changes timer itself, so each pass overwrites the server time of the one
            // before. Rounding it down makes the client's idea of server time waver by up to a
            // second, which must not start a second series.
            Receive(Merged(timer, {{"server_time", std::floor(TimeSyncStore::CurrentClientTimestamp())}}));
            PassTime(0.4);
        }
    };
    StartPolling();
    heal(16);
    EXPECT_THAT(TakeSecondsBetween(path), ElementsAre(1, 2, 4));
    heal(24);
    // The first gap is left open because it reaches back to a poll about the first heal. The new
    // heal then starts again from a gap of 1 instead of carrying on with long ones.
    EXPECT_THAT(TakeSecondsBetween(path), ElementsAre(testing::_, 1, 2, 4, 8)) << "after the last about the first heal";
}

TEST_F(CompletionPollTest, ARoomIsFinishedThoughItsWorkCameAloneAndTheNextLevelIsDoneToo) {
    const char* path = "game/city/poll_land/";
    StartPolling();
    Receive(Land(1, nullptr));
    // The work arrives without the row of its land, which the store knows from the update before.
    Receive(Row("constructions", 1, WithFiveSecondTimer({{"land_id", 1}, {"level", 2}})));
    // The answer shows level 3 where the timer promised 2. A higher level must count as finished
    // too, or the polls would go on.
    answers.Set(path, Land(3, nullptr));
    PassTime(30);
    EXPECT_THAT(TakePaths(path), testing::SizeIs(1));
}

TEST_F(CompletionPollTest, AServerThatNeverRefreshesTheErrandsIsAskedLessAndLess) {
    // A refresh that is overdue is asked for after 1, 2, 4 and 8 seconds, 15 in all; the next gap
    // of 16 would end at 31, past the 30 that are run. A moment of 0 means that no refresh is
    // planned, so no series starts.
    const std::pair<int64_t, std::vector<int>> cases[] = {{Now() - 5, {1, 2, 4, 8}}, {0, {}}};
    StartPolling();
    for (const auto& [moment, gaps] : cases) {
        const DictionaryRef update{{"next_refresh", moment}};
        const DictionaryRef errands{
            {"duration_quests",
             DictionaryRef{{"last_updated", 1}, {"city_quest_update", update}, {"clan_quest_update", update}}}};
        for (const char* path : {"game/duration_quests/get_city_quests/", "game/duration_quests/get_clan_quests/"})
            answers.Set(path, errands);
        Receive(errands);
        PassTime(30);
        EXPECT_EQ(TakeSecondsBetween("get_city_quests"), gaps);
    }
}

TEST_F(CompletionPollTest, ErrandsThatTheGroupRenewedWithoutThePlayerAreAskedForOnceThereIsAGroupAgain) {
    const char* path = "game/duration_quests/get_clan_quests/";
    const auto errands = [](int seconds) {
        const DictionaryRef update{{"next_refresh", Now() + seconds}};
        return DictionaryRef{
            {"duration_quests", DictionaryRef{{"last_updated", seconds}, {"clan_quest_update", update}}}};
    };
    StartPolling();
    Receive(R"({"group_info": null})");
    Receive(errands(5));
    PassTime(10);
    // The errands fell due after 5 seconds, but without a group there is nobody to ask for.
    EXPECT_THAT(TakePaths(path), IsEmpty());
    answers.Set(path, errands(300));
    // Joining group 3 sends the overdue poll, whose answer is good for 300 seconds. Moving to
    // group 4 therefore sends no other.
    for (int group : {3, 4}) {
        Receive(DictionaryRef{{"group_info", DictionaryRef{{"group_id", group}, {"role", 2}}}});
        PassTime(10);
    }
    EXPECT_THAT(TakePaths(path), testing::SizeIs(1));
}

TEST_F(CompletionPollTest, TimersThatThePlayerCompletesOrThatNothingCountsAreNotPolled) {
    Configure({{"manual_completion_timer_types", ListRef{1}}});
    Receive(Land(1, WithFiveSecondTimer({{"land_id", 1}, {"level", 2}})));
    Receive(DictionaryRef{{"hero_rank_timer", WithFiveSecondTimer({{"hero_type", 1}, {"expected_value", 2}})}});
    Receive(DictionaryRef{{"researches", ListRef{WithFiveSecondTimer({{"research_id", 101}, {"level", 1}})}}});
    // The timers run out before polling starts, so the first round meets them overdue.
    PassTime(10);
    StartPolling();
    PassTime(1.5);
    // The research is the control: it shows that polling works, and that the other two timers were
    // passed over on purpose.
    EXPECT_THAT(TakePaths(), ElementsAre("game/poll/research/"));
}

TEST_F(CompletionPollTest, TheEndOfACompetitionIsPolledAfterARandomWait) {
    StartPolling();
    // Fixes the random number, and with it the wait. It has to stay in scope until the wait has
    // been drawn.
    const ScopedRandom random([] { return 0.7; });
    Receive(Row("competition_instances", 12,
                DictionaryRef{{"instance_id", 12},
                              {"competition_id", 1},
                              {"visible_start_date", Now() - 10},
                              {"progression_start_date", Now() - 10},
                              {"progression_end_date", Now() + 5},
                              {"visible_end_date", Now() + 500}}));
    // The contest's phase ends after 5 seconds. The poll comes between 14 and 18, so the wait adds
    // 9 to 13 seconds.
    PassTime(14);
    EXPECT_THAT(TakePaths(), IsEmpty());
    PassTime(4);
    EXPECT_THAT(TakeContents("competitions"), ElementsAre(HasSubstr("instance_ids=12")));
}

TEST_F(CompletionPollTest, ArrivedMarchesGoInBatchesWithThePlayersFirst) {
    const char* path = "game/nonessential/get_user_marches";
    Send({MarchUnderWay(strangerId, 1, 1), MarchUnderWay(strangerId, 2, 1), MarchUnderWay(strangerId, 3, 1),
          MarchUnderWay(playerId, 4, 1)});
    // Two marches fit in a batch, so the player's own march 4 has to go ahead of strangers that
    // were received before it.
    Configure({{"realm_object_batch_poll_max_size", 2}});
    PassTime(3);
    StartPolling();
    PassTime(2.5);
    // Object type and id are sent as pairs in encoded brackets, 220 with 4 and then 220 with 1.
    // The pattern accepts the hex digits of the encoding in either case.
    EXPECT_THAT(TakeContents(path), ElementsAre(testing::MatchesRegex(".*220%2[cC]4%5[dD]&.*220%2[cC]1%5[dD]")));
    PassTime(35);
    // The gaps grow up to 10 seconds and then stay there.
    EXPECT_THAT(TakeSecondsBetween(path), ElementsAre(4, 6, 10, 10));

    // The server reports that the marches 1 and 4 were deleted. The client must send a poll for march 4 only, because
    // this was the player's own.
    Send({Deletion({MarchType::USER_REUSABLE, 1}, 2), Deletion({MarchType::USER_REUSABLE, 4}, 2)});
    PassTime(14);
    EXPECT_THAT(TakeContents("world_user_state"), ElementsAre(HasSubstr("object_type=220&object_id=4&")));
    // The two marches left are still polled, but with short gaps again after the change.
    EXPECT_THAT(TakeSecondsBetween(path), ElementsAre(2, 3));
}

TEST_F(CompletionPollTest, ARefusedBatchIsAskedForAgain) {
    const char* path = "game/nonessential/get_user_marches";
    Send({MarchUnderWay(playerId, 1, 1)});
    PassTime(3);
    StartPolling();
    answers.Set(path, {{"exception", "Busy"}});
    PassTime(5);
    // The refusal does not drop the march: it is asked for again two seconds later.
    EXPECT_THAT(TakeSecondsBetween(path), ElementsAre(2));
    log.TakeErrors();
}

TEST_F(CompletionPollTest, WhileSubscribedAPushIsGivenTimeToMakeThePollNeedless) {
    // The march arrives after 2 seconds and the delay adds 10, so the poll is due at about 12: not
    // within the first 10 seconds, but within 16.
    Configure({{"user_world_completion_poll_delay", 10}});
    OpenSocket();
    StartPolling();
    Send({MarchUnderWay(playerId, 1, 2)});
    PassTime(10);
    EXPECT_THAT(TakePaths("get_user_marches"), IsEmpty());
    PassTime(6);
    EXPECT_THAT(TakePaths("get_user_marches"), testing::Not(IsEmpty()));
}

TEST_F(CompletionPollTest, ACombatThatIsOwnOrSeenHasItsReportFetchedAndThenItsSite) {
    const char* path = "game/encounter/get_encounter_reports";
    OpenSocket();
    StartPolling();
    Send({Record({SiteType::WORLD_PVE, 8}), Combat(playerId, 1), Combat(strangerId, 2)});
    PassTime(10);
    // The player's combat is asked about again while no report comes. The stranger's combat 2 is
    // not on screen, so it is left alone.
    EXPECT_THAT(TakeContents(path), ElementsAre("encounter_ids=1&limit=1", "encounter_ids=1&limit=1"));

    const DictionaryRef report{{"instance_id", 1}, {"end_time", Now() + 500}};
    answers.Set(path, {{"encounter_reports", ListRef{report}}});
    // Now the report arrives with the next poll, which ends the series and leads to one request
    // for the site of the combat.
    PassTime(30);
    EXPECT_THAT(TakePaths(), ElementsAre(path, "game/nonessential/get_world_pve_instance"));

    RecordingRealmScene scene;
    // Showing combat 3 makes it count as seen, though a stranger owns it. Combat 4 is the
    // counterexample.
    scene.shownActivity = RealmKey(ActivityType::COMBAT, 3);
    Send({Combat(strangerId, 3), Combat(strangerId, 4)});
    PassTime(3.5);
    EXPECT_THAT(TakeContents(path), ElementsAre("encounter_ids=3&limit=1"));
}

TEST_F(CompletionPollTest, ACompetitionIsAskedAboutAtTheEndOfEveryPhase) {
    StartPolling();
    // Zero takes the random part out of the wait, so each poll falls in the round where its phase
    // ends.
    const ScopedRandom random([] { return 0.0; });
    Receive(Row("competition_instances", 12,
                DictionaryRef{{"instance_id", 12},
                              {"competition_id", 1},
                              {"visible_start_date", Now() - 10},
                              {"progression_start_date", Now() + 5},
                              {"progression_end_date", Now() + 60},
                              {"visible_end_date", Now() + 500}}));
    // The rounds end 10 and 70 seconds after the start, so each contains one change of phase, at 5
    // and at 60.
    for (const double seconds : {10, 60}) {
        PassTime(seconds);
        EXPECT_THAT(TakePaths("competitions"), testing::SizeIs(1));
    }
}

TEST_F(CompletionPollTest, HoweverManyPhasesEndWhileTheServerRefusesTheirContestsAreAskedForInOneSeries) {
    StartPolling();
    answers.Set("game/poll/competitions/", {{"exception", "Busy"}});
    Receive(Row("competition_instances", 12,
                DictionaryRef{{"instance_id", 12},
                              {"competition_id", 1},
                              {"visible_start_date", Now() - 10},
                              {"progression_start_date", Now() + 5},
                              {"progression_end_date", Now() + 60},
                              {"visible_end_date", Now() + 90}}));
    // The three phases end within 90 seconds. The rest of the time lets the gaps between refused
    // polls grow to their full length.
    PassTime(500);
    TakePaths("competitions");
    PassTime(240);
    // Two polls in 240 seconds are what a single series sends. A series for each phase would send
    // more.
    EXPECT_THAT(TakePaths("competitions"), testing::SizeIs(2));
    log.TakeErrors();
}

TEST_F(CompletionPollTest, AScheduledActivityThatBeginsBetweenTwoTicksIsPolled) {
    StartPolling();
    Send({Owned(mateId, {ActivityType::COMBAT, 7}, {{"scheduled_time", Now() + 10}})});
    PassTime(7);
    // The clock jumps from 7 to 11 seconds without a tick, over the start at 10. The start must be
    // noticed at the next tick, though no tick fell on it.
    clock.AdvanceSeconds(4);
    PassTime(3);
    EXPECT_THAT(TakePaths("get_user_activities"), testing::Not(IsEmpty()));
}

} // namespace
} // namespace Pellory
