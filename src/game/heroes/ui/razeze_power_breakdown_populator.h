#pragma once

#include "runtime/value.h"

namespace Pellory {

/// What a hero's power is made of.
class RazezePowerBreakdownPopulator {
public:
    /// One of the world's own heroes has neither tier nor level.
    static ValueList BuildArgs(int heroType, bool owned, bool isPveHero, std::optional<int> tier = {},
                               std::optional<int> level = {}) {
        return isPveHero ? ValueList{heroType, owned, true} : ValueList{heroType, owned, false, tier, level};
    }

    // TODO(RazezePowerBreakdownPopulator): the screen itself.
};

} // namespace Pellory
