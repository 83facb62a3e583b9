#pragma once

#include "game/minigame/model/level.h"

namespace Pellory::Streamer {

/// One item that will spawn.
struct Spawn {
    Ref<ScheduledItem> schedule;
    float size = 0;
    /// When the item spawns, in seconds since the run began. Pauses don't count.
    double time = 0;
    /// How long the item stands still after it has spawned.
    double waitSeconds = 0;
};

/// Lists the items that a level spawns according to its schedules, sorted by time. Bonus items aren't among them.
class SpawnPlan {
public:
    static std::vector<Spawn> Of(const Level& level);

    /// Parses the numbers of a text such as "2, x, 5", and skips everything else. Returns an empty list for null.
    static std::vector<double> GetDelayTimeline(const std::optional<std::string>& timeline);

    // This and the next limit protect the game from levels in which a designer has entered huge numbers.
    static constexpr int maxItemsInWave = 500;
    /// Once the plan has this many items, no further wave is added. The last wave may exceed the limit.
    static constexpr size_t maxItems = 5000;
};

} // namespace Pellory::Streamer
