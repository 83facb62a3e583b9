/*
 * Checks how two kinds of event records parsed from JSON are ordered: competition rewards by their
 * comparison method, and the milestone days of a check-in track.
 */
#include "game/events/records/check_in.h"
#include "game/events/records/competition_reward.h"
#include "runtime/fields.h"
#include "runtime/sort.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using testing::ElementsAre;

std::vector<int> SortedLevels(std::string_view json) {
    auto rewards = FromJson<std::vector<CompetitionReward>>(json);
    Sort(rewards, std::mem_fn(&CompetitionReward::CompareTo));
    std::vector<int> levels;
    for (const CompetitionReward& reward : rewards)
        levels.push_back(reward.level);
    return levels;
}

TEST(CompetitionReward, OnlyScoreLevelsBreakATieByTheirMaximum) {
    // Levels 1 to 3 tie at 500, so the higher maximum goes first: 900, 700, then none. The type
    // may be a number or a name.
    EXPECT_THAT(SortedLevels(R"([
        {"level": 1, "threshold_type": 1, "threshold_min": 500},
        {"level": 2, "threshold_type": 1, "threshold_min": 500, "threshold_max": 700},
        {"level": 3, "threshold_type": "SCORE_ABSOLUTE", "threshold_min": 500, "threshold_max": 900},
        {"level": 4, "threshold_type": 1, "threshold_min": 100}])"),
                ElementsAre(4, 3, 2, 1));
    // Ranks ignore the maximum: levels 1 and 2 tie at 2 and stay as they came.
    EXPECT_THAT(SortedLevels(R"([
        {"level": 1, "threshold_type": "RANK", "threshold_min": 2},
        {"level": 2, "threshold_type": "RANK", "threshold_min": 2, "threshold_max": 9},
        {"level": 3, "threshold_type": "RANK", "threshold_min": 1}])"),
                ElementsAre(3, 1, 2));
}

TEST(CheckInRewardTrack, MilestonesComeInDayOrderAndSkipMissingDays) {
    // The null day 3 is skipped on the way to day 4. Day 9 is a milestone too but lies beyond a
    // gap and isn't reported.
    const auto track = FromJson<CheckInRewardTrack>(R"({"rewards": {"4": {"milestone": true}, "3": null, "1": {},
        "2": {"milestone": true}, "9": {"milestone": true}}})");
    EXPECT_THAT(CheckInRewardUtils::GetMilestoneRewardDays(track.rewards), ElementsAre(2, 4));
}

} // namespace
} // namespace Pellory
