#pragma once

#include "runtime/value.h"

namespace Pellory {

/// Offers more march slots when all are taken.
class InsufficientMarchSlotPopulator {
public:
    /// The group of attributes whose products it sells, the context of those, and the two flags. Opened from the list
    /// of marches it leaves out the way there.
    static ValueList BuildArgs(bool isRaid, bool hideViewMarches) {
        return {"extra_concurrent_march_slots", nullptr, isRaid, hideViewMarches};
    }

    // TODO(InsufficientMarchSlotPopulator): the popup itself.
};

} // namespace Pellory
