/*
 * Tests the contest cards, leaderboards and buttons against runs that the tests receive as server
 * data. A run joins an instance, which says when the contest takes place, with the player's
 * progress in it, and both share one id. Some tests read the card that the factory builds from the
 * stores, others tap through the HUD and dialogs and answer the calls. Contest definitions come
 * from the tables in `SetUp`, so a run may also name a contest that they lack.
 */
#include "game/events/model/competitions/competition_badge_data_source.h"
#include "game/events/model/competitions/competition_store.h"
#include "game/events/ui/competitions/competition_display_setting.h"
#include "game/events/ui/competitions/competition_widget_data_factory.h"
#include "tests/game/groups/social_fixture.h"
#include "tests/journeys/journey_fixture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using Factory = CompetitionWidgetDataFactory;

/// Contest 91 has two groups of rewards for points. The first is for 100 and 200 points, and the second for 300 and 400
/// points.
class CompetitionScreens : public WithInterface<SocialTest> {
protected:
    void SetUp() override {
        WithInterface::SetUp();
        ReceiveConfig(R"({"unfolding_overrides": {"COMPETITION_CLIENT": 1}})");
        // The rewards stand under class "1", the class that `ReceiveRun` gives to each run.
        // Thresholds of type 1 are points, and those of type 2 are ranks. Contest 92 has no
        // rewards at all.
        ReceiveTables(R"({"competitions": {"91": {"id": 91, "title": "Sack Race", "rewards": {"1": [
            {"level": 1, "threshold_type": 1, "threshold_min": 100}, {"level": 2, "threshold_type": 1, "threshold_min": 200},
            {"level": 3, "threshold_type": 1, "threshold_min": 300}, {"level": 4, "threshold_type": 1, "threshold_min": 400},
            {"level": 5, "threshold_type": 2, "threshold_min": 1}, {"level": 6, "threshold_type": 2, "threshold_min": 4, "threshold_max": 10}]},
            "properties": {"leaderboards": [{"type": 0}], "reward_groups": {"1": [{"id": 1, "levels": [1, 2]}, {"id": 2, "levels": [3, 4]}]}}},
            "92": {"id": 92, "title": "Egg Race"}}})");
    }

    /// Receives a run of a contest that began a minute ago, and the player's progress in it.
    void ReceiveRun(int id, int competitionId, std::string_view progressJson) {
        // Starting a minute in the past and ending ten minutes ahead keeps the contest running for
        // the whole of a short test.
        const DictionaryRef instance{{"instance_id", id},
                                     {"competition_id", competitionId},
                                     {"progression_start_date", Now() - 60},
                                     {"progression_end_date", Now() + 600}};
        // The id and the class are written after parsing, so they win over values in the given
        // JSON. An empty object is enough for a player without any progress.
        const DictionaryRef progress = Json::Parse(progressJson).AsDictionary();
        progress["competition_instance_id"] = id;
        progress["class_id"] = 1;
        const std::string key = std::to_string(id);
        Receive(DictionaryRef{{"competition_instances", DictionaryRef{{key, instance}}},
                              {"competition_progresses", DictionaryRef{{key, progress}}}});
    }

    DictionaryRef CardOf(int id) {
        // Reads both records from the store, so `ReceiveRun` must have been called with this id
        // before.
        const CompetitionStore& store = CompetitionStore::Instance();
        const Ref<UserCompetition> userCompetition = store.competitionProgresses.At(id);
        const DictionaryRef card;
        Factory::PopulateCompetitionInstance(card, store.competitionInstances.At(id), userCompetition,
                                             UserCompetitionExtension::GetParticipantRewardData(*userCompetition),
                                             *New<CompetitionDisplaySetting>());
        return card;
    }
};

TEST_F(CompetitionScreens, TheBarShowsTheWayToTheNextStarTierOfTheGroup) {
    struct Case {
        int score, achieved, total;
        const char* missing;
        float progress;
    };
    // The bar covers one group, and each of its two tiers fills half. At 250 points the second
    // group counts: half the way from 200 to 300 gives 0.5 of the first tier, so 0.25. At 299 it
    // is 0.99 / 2 = 0.495. The achieved tier counts through all groups and may exceed the total,
    // as with 3 of 2. Below zero the bar stays at 0, but the missing points grow to 105.
    const Case cases[] = {{0, 0, 2, "100 points", 0},
                          {250, 2, 2, "50 points", 0.25f},
                          {299, 2, 2, "1 point", 0.495f},
                          {300, 3, 2, "100 points", 0.5f},
                          {400, 4, 2, "", 1},
                          {-5, 0, 2, "105 points", 0}};
    for (const Case& expected : cases) {
        // Reuses run 12, so each case replaces the score of the one before.
        ReceiveRun(12, 91, Format(R"({{"progress": {{"score": {0}}}}})", expected.score));
        const DictionaryRef card = CardOf(12);
        EXPECT_EQ(card.At("achieved_reward_tier"), expected.achieved) << expected.score;
        EXPECT_EQ(card.At("total_reward_tiers"), expected.total) << expected.score;
        EXPECT_EQ(card.At("points_to_next_tier"), expected.missing) << expected.score;
        EXPECT_FLOAT_EQ(card.At("reward_tier_progress_bar_value").As<float>(), expected.progress) << expected.score;
    }
    const auto userCompetition = CompetitionStore::Instance().competitionProgresses.At(12);
    const ListRef ranks = Factory::PopulateUserCompetitionLeaderboardLevels(
        userCompetition, UserCompetitionExtension::GetParticipantRewardData(*userCompetition),
        *New<CompetitionDisplaySetting>());
    // The first reward for ranks has no upper threshold and reads "#1". The second runs from 4 to
    // 10 and shows both ends.
    EXPECT_EQ(ranks[0].Get("reward_title"), "#1");
    EXPECT_EQ(ranks[1].Get("reward_title"), "#4 to #10");
}

TEST_F(CompetitionScreens, StarsAreCollectedFromTheHud) {
    ReceiveRun(12, 91, R"({"participant_id": 1})");
    ReceiveRun(13, 92, R"({"participant_id": 1})");
    // This run has a level to collect, but the tables do not know contest 777. The button must not
    // appear for it.
    ReceiveRun(14, 777, R"({"participant_id": 1, "uncollected_levels": [1]})");
    Present({"Hud/BottomHud", "bottom_hud"});
    EXPECT_FALSE(player.Sees("Collect Stars"));

    const auto badge = StartBadge<CompetitionBadgeDataSource>();
    ReceiveRun(13, 92, R"({"participant_id": 1, "uncollected_levels": [2]})");
    EXPECT_EQ(badge->GetCount(), 1);
    player.Tap("Collect Stars");
    // The second tap comes while the first call still waits for its answer.
    player.Tap("Collect Stars");
    ExpectCall("game/competition/collect_rewards/",
               {{"competition_instance_id", 13}, {"participant_id", 1}, {"level", 2}})
        .Refuse("Not now");
    player.WaitFor("Not now");
    player.Tap("Okay");
    // After the refusal the level is still uncollected, so the button has to work again and send
    // the same call.
    player.Tap("Collect Stars");
    ExpectCall("game/competition/collect_rewards/",
               {{"competition_instance_id", 13}, {"participant_id", 1}, {"level", 2}})
        .Answer(R"({"competition_progresses": {"13": {"competition_instance_id": 13, "levels_collected": [2]}}})");
    EXPECT_FALSE(player.Sees("Collect Stars"));
    EXPECT_EQ(badge->GetCount(), 0);
}

TEST_F(CompetitionScreens, TheLeaderboardIsThereForThoseWhoDoNotCompeteAndClosesWithTheContest) {
    // Progress without a participant id stands for a player who only looks on.
    ReceiveRun(12, 91, "{}");
    Present({"Events/CompetitionDetailDialog", "dialog"}, {12, true});
    player.Tap("Leaderboard");
    EXPECT_TRUE(player.Sees("Spinner"));
    // The class comes from the progress, and the type from the contest's table entry. The progress
    // names no division, so 0 is sent.
    ExpectCall("game/competition/get_leaderboard/",
               {{"competition_instance_id", 12}, {"class_id", 1}, {"division_id", 0}, {"leaderboard_type", 0}})
        .Answer(
            R"({"response": {"leaderboard": [{"rank": 1, "participant_id": 5, "participant_name": "<b>Ada</b>", "score": 1234.9},
                                                 null]}})");
    player.Settle();
    EXPECT_TRUE(player.Sees("1,234"));
    EXPECT_FALSE(player.Sees("Spinner"));
    player.Tap("Details");
    player.Tap("Leaderboard");
    // Holds the second request open, so that the contest can disappear before its answer. The
    // answer at the end then meets a dialog that has closed and must do no harm.
    const auto late = TakeCall("game/competition/get_leaderboard/");
    Receive(R"({"competition_instances": {"12": null}})");
    player.Settle();
    EXPECT_FALSE(player.SeesView("Events/CompetitionDetailDialog"));
    late.Answer(R"({"response": {"leaderboard": []}})");
}

TEST_F(CompetitionScreens, TheLeaderboardIsNotRequestedAgainAfterTheContestWasRemoved) {
    ReceiveRun(12, 91, "{}");
    Present({"Events/CompetitionDetailDialog", "dialog"}, {12, true});
    player.Tap("Leaderboard");
    TakeCall("game/competition/get_leaderboard/").Refuse("Not now");
    // The view repeats a failed call after ten seconds. The contest disappears just before that.
    player.Advance(9.9);
    Receive(R"({"competition_instances": {"12": null}})");
    player.Settle();
    // The first call was taken above, so only a repeated one could still be in this list.
    EXPECT_THAT(UntakenCalls(), testing::IsEmpty());
}

TEST_F(CompetitionScreens, TheLeaderboardDialogBeginsWithTheContest) {
    ReceiveRun(12, 91, R"({"participant_id": 1})");
    Present({"Events/CompetitionLeaderboardDialog", "dialog"}, {12});
    // This dialog asks for the leaderboard as it opens, without a tap on a tab.
    TakeCall("game/competition/get_leaderboard/")
        .Answer(R"({"response": {"leaderboard": [{"rank": 1, "participant_name": "Ada", "score": 7}]}})");
    player.Settle();
    EXPECT_TRUE(player.Sees("Sack Race"));
    EXPECT_TRUE(player.Sees("Ada"));
}

TEST_F(CompetitionScreens, TheHudShowsTheNextContestAfterOneHasEndedAndNoTimerWithoutAnEnd) {
    const DictionaryRef runs, userCompetitions;
    for (const auto& [id, start] : {std::pair{12, 0}, std::pair{13, 100}}) {
        // Run 12 ends in ten seconds. Run 13 begins in a hundred and has a null end. Each score
        // equals the run's id, so the text "12 points" or "13 points" tells which run the HUD
        // shows.
        const Value end = id == 12 ? Value(Now() + 10) : Value();
        runs.Set(ToText(id), DictionaryRef{{"instance_id", id},
                                           {"competition_id", 92},
                                           {"progression_start_date", Now() + start},
                                           {"progression_end_date", end}});
        userCompetitions.Set(
            ToText(id), DictionaryRef{{"competition_instance_id", id}, {"progress", DictionaryRef{{"score", id}}}});
    }
    Receive(DictionaryRef{{"competition_instances", runs}, {"competition_progresses", userCompetitions}});
    Present({"Hud/BottomHud", "bottom_hud"});
    player.Tap("What's On");
    EXPECT_TRUE(player.Sees("12 points"));
    // After 13 seconds run 12 is over and run 13 has not begun. The 90 seconds that follow make
    // 103, just past the start at 100.
    RunSeconds(13);
    EXPECT_FALSE(player.Sees("12 points"));
    RunSeconds(90);
    EXPECT_TRUE(player.Sees("13 points"));
    Present({"Events/CompetitionListDialog", "dialog"});
    EXPECT_TRUE(player.Sees("Egg Race"));
    // Only run 13 is left, and without an end there is nothing to count down to.
    EXPECT_FALSE(player.Sees("Ends in"));
    log.TakeErrors();
}

} // namespace
} // namespace Pellory
