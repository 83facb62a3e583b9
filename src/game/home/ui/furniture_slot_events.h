#pragma once

#include "runtime/event.h"

#include <vector>

namespace Pellory {

struct Reward;

/// What a room's populator tells its controller about the popups of its furniture slots.
class FurnitureSlotEvents {
public:
    virtual ~FurnitureSlotEvents() = default;

    /// With the slot's id and whether it holds a piece, once the popup has been asked for.
    Event<const std::string&, bool> OnFurnitureSlotSelected;
    /// The popup has been dismissed.
    Event<> OnFurnitureSlotHidden;

    // The controller sets these five for the slot that is selected.

    Callback<> OnFurnitureSlotSecondaryViewPresented;
    Callback<> OnFurnitureSlotSecondaryViewDismissed;
    Callback<void(int)> OnFurnitureSlotStatusGained;
    Callback<void(const std::vector<Ref<Reward>>&)> OnFurnitureRecycled;
    Callback<> OnFurniturePurchased;
};

} // namespace Pellory
