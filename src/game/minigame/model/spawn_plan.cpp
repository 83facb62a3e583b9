#include "game/minigame/model/spawn_plan.h"

#include "runtime/sort.h"
#include "runtime/text.h"

namespace Pellory::Streamer {
namespace {

/// The shortest time in seconds between two items of a wave that has no fixed number of items.
constexpr double shortestEndlessInterval = 0.05;

double RandomInterval(const ScheduledItem& schedule) {
    return std::max<double>(schedule.GetRandomSpawnRate(), 0);
}

void AddWave(std::vector<Spawn>& spawns, const Ref<ScheduledItem>& schedule, double delay, double levelDuration) {
    const bool isEndless = schedule->totalItems <= 0;
    double time = delay;
    for (int i = 0; i < SpawnPlan::maxItemsInWave; ++i) {
        const bool isOver = isEndless ? time >= levelDuration : i >= schedule->totalItems;
        if (isOver)
            break;
        spawns.push_back({.schedule = schedule, .size = schedule->GetRandomSize(), .time = time});
        const double interval = RandomInterval(*schedule);
        // With an interval of 0, all items of an endless wave would spawn at once.
        time += isEndless ? std::max(interval, shortestEndlessInterval) : interval;
    }

    // The warm-up adds items before the wave, and goes back in time from its beginning. Items that would spawn before
    // the run spawn at its beginning instead. They wait for different times there, so that they don't all move at once.
    double warmupTime = delay;
    for (int i = 0; i < std::min(schedule->preWarmupCount, SpawnPlan::maxItemsInWave); ++i) {
        warmupTime -= RandomInterval(*schedule);
        spawns.push_back({.schedule = schedule,
                          .size = schedule->GetRandomSize(),
                          .time = std::max(warmupTime, 0.0),
                          .waitSeconds = std::max(-warmupTime, 0.0)});
    }
}

} // namespace

std::vector<Spawn> SpawnPlan::Of(const Level& level) {
    std::vector<Spawn> spawns;
    for (const Ref<ScheduledItem>& schedule : level.scheduledItems) {
        // The text contains the times at which the waves begin, such as "2, 5.5".
        std::vector<double> waveStarts = GetDelayTimeline(schedule->delayTimeline);
        if (waveStarts.empty())
            waveStarts.push_back(schedule->startDelay);
        for (const double waveStart : waveStarts) {
            if (spawns.size() < maxItems)
                AddWave(spawns, schedule, waveStart, level.durationInSeconds);
        }
    }
    SortBy(spawns, &Spawn::time);
    return spawns;
}

std::vector<double> SpawnPlan::GetDelayTimeline(const std::optional<std::string>& timeline) {
    std::vector<double> delays;
    for (const std::string& piece : Split(timeline.value_or(""), ",")) {
        if (const std::optional<double> delay = TryParse<double>(Trim(piece)))
            delays.push_back(*delay);
    }
    return delays;
}

} // namespace Pellory::Streamer
