#pragma once

#include "runtime/event.h"

#include <vector>

namespace Pellory {

struct Reward;

/// Events about the popups of a room's furniture slots. The room's populator raises them for the room's controller.
class FurnitureSlotEvents {
public:
    virtual ~FurnitureSlotEvents() = default;

    /// Raised when the popup of a slot has begun to open. The arguments are the slot's id, and whether the slot
    /// contains furniture.
    Event<const std::string&, bool> OnFurnitureSlotSelected;
    /// Raised when the popup of the slot has been dismissed.
    Event<> OnFurnitureSlotHidden;

    // The room's controller sets the next five callbacks when a slot is selected, and removes them afterwards.

    Callback<> OnFurnitureSlotSecondaryViewPresented;
    Callback<> OnFurnitureSlotSecondaryViewDismissed;
    Callback<void(int)> OnFurnitureSlotStatusGained;
    Callback<void(const std::vector<Ref<Reward>>&)> OnFurnitureRecycled;
    Callback<> OnFurniturePurchased;
};

} // namespace Pellory
