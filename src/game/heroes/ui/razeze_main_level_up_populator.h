#pragma once

#include "runtime/callback.h"
#include "runtime/value.h"

namespace Pellory {

/// Where a hero's level, tier and rank are raised, each on a tab of its own.
// TODO(RazezeMainLevelUpPopulator): the view itself.
class RazezeMainLevelUpPopulator {
public:
    /// `onShowMainScreen` runs when the view closes, for the carousel beneath it.
    static ValueList BuildArgs(int heroType, const Callback<>& onShowMainScreen, int defaultTab) {
        return {heroType, onShowMainScreen, defaultTab};
    }
};

} // namespace Pellory
