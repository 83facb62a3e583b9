#pragma once

#include "game/realm/records/march.h"
#include "runtime/value.h"

namespace Pellory {

/// One rally, from whichever side the player sees it.
class RallyDetailViewPopulator {
public:
    static ValueList BuildArgs(const Ref<March>& initiatorMarch) { return {initiatorMarch}; }

    // TODO(RallyDetailViewPopulator): the view itself.
};

} // namespace Pellory
