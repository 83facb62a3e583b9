#pragma once

#include "runtime/value.h"

#include <string_view>

namespace Pellory {

/// Finds a slot for which the player should buy furniture, or whose furniture they should improve. Returns the
/// parameters for opening the popup of this slot, which also moves the home's camera there. Slots whose id begins with
/// the parameter `preferredSlotIdPrefix` are more likely to be chosen.
class FurnitureGuide {
public:
    /// Chooses a slot for new furniture. If possible, this is an empty slot whose id begins with
    /// `preferredSlotIdPrefix`, and for which the player can get a product. Returns the parameters for opening the list
    /// of products for this slot.
    static ListRef WhereToBuy(std::string_view preferredSlotIdPrefix);
    static ListRef WhereToImprove(std::string_view preferredSlotIdPrefix);
};

} // namespace Pellory
