/*
 * Pins down when SpawnPlan::Of places the items of a schedule, and that the plan stays bounded for
 * extreme values. The tests alter the schedule the level already holds, then compute the plan
 * afresh through Times.
 */
#include "game/minigame/model/spawn_plan.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

using namespace Streamer;
using testing::ElementsAre;
using testing::FloatNear;
using testing::Le;
using testing::Pair;

class SpawnPlanTest : public testing::Test {
protected:
    SpawnPlanTest() {
        level->durationInSeconds = 3;
        level->scheduledItems = {schedule};
        // Equal ends fix the spacing at half a second, which makes the times predictable.
        schedule->spawnRateRange = {0.5f, 0.5f};
    }

    /// Returns `time` and `waitSeconds` of each item.
    std::vector<std::pair<float, float>> Times() const {
        std::vector<std::pair<float, float>> times;
        for (const Spawn& spawn : SpawnPlan::Of(*level))
            times.emplace_back(spawn.time, spawn.waitSeconds);
        return times;
    }

    static auto At(float time, float wait = 0) { return Pair(FloatNear(time, 0.001f), FloatNear(wait, 0.001f)); }

    Ref<Level> level = New<Level>();
    Ref<ScheduledItem> schedule = New<ScheduledItem>();
};

TEST_F(SpawnPlanTest, WavesBeginAtTheTimelineOrElseAfterTheStartDelay) {
    schedule->totalItems = 2;
    // Entries that are not numbers are skipped; 1e1 is 10, planned although the level lasts 3
    // seconds.
    schedule->delayTimeline = "2, x, 1e1 ";
    EXPECT_THAT(Times(), ElementsAre(At(2), At(2.5), At(10), At(10.5)));
    schedule->delayTimeline = "x,";
    schedule->startDelay = 0.8f;
    schedule->preWarmupCount = 2;
    // Warm-up items precede the start: 0.8 - 0.5 = 0.3, while 0.8 - 1.0 = -0.2 becomes time 0 with
    // 0.2 to wait.
    EXPECT_THAT(Times(), ElementsAre(At(0, 0.2f), At(0.3f), At(0.8f), At(1.3f)));
    // With a total of 0 the wave runs on until the duration; the next item, at 3.3, would be too
    // late.
    schedule->totalItems = schedule->preWarmupCount = 0;
    EXPECT_THAT(Times(), ElementsAre(At(0.8f), At(1.3f), At(1.8f), At(2.3f), At(2.8f)));
}

TEST_F(SpawnPlanTest, NoScheduleHasMoreThanARunCanBear) {
    // Such spacing would never reach the end of the level, so a limit on items has to end the
    // wave.
    schedule->spawnRateRange = {-1, 0};
    EXPECT_THAT(Times().size(), Le(SpawnPlan::maxItemsInWave));
    schedule->totalItems = schedule->preWarmupCount = INT_MAX;
    std::string timeline;
    for (int wave = 0; wave < 10000; ++wave)
        timeline += "1,";
    schedule->delayTimeline = timeline;
    EXPECT_THAT(Times().size(), Le(SpawnPlan::maxItems + 2 * SpawnPlan::maxItemsInWave));
}

} // namespace
} // namespace Pellory
