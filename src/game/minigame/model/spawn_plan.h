#pragma once

#include "game/minigame/model/level.h"

namespace Pellory::Streamer {

/// One item that is to appear.
struct Spawn {
    Ref<ScheduledItem> schedule;
    float size = 0;
    /// Seconds of play.
    double time = 0;
    /// Below 0 for an item that should have set out before the run, and now waits that long.
    double startOffset = 0;
};

/// Everything that a level lets appear by itself, in order of time.
class SpawnPlan {
public:
    static std::vector<Spawn> Of(const Level& level);

    /// The numbers in "2, x, 5"; empty without any.
    static std::vector<double> GetDelayTimeline(const std::optional<std::string>& timeline);

    // Designers may ask for anything.
    static constexpr int maxItemsInWave = 500;
    /// Reached by the last wave, which may go beyond it.
    static constexpr size_t maxItems = 5000;
};

} // namespace Pellory::Streamer
