#pragma once

#include "runtime/event.h"

#include <string>
#include <vector>

namespace Pellory {

struct Reward;

/// The side that the populator of a main room, or of a hero's, turns to the room's controller.
class FurnishedRoomPopulator {
public:
    virtual ~FurnishedRoomPopulator() = default;

    virtual void OnRoomFocus() = 0;
    virtual void OnRoomUnfocus() = 0;

    /// With the slot's id, and whether it holds a piece.
    Event<std::string, bool> OnFurnitureSlotSelected;
    Event<> OnFurnitureSlotHidden;

    // These are set only while a slot is selected.

    Callback<> OnFurnitureSlotSecondaryViewPresented;
    Callback<> OnFurnitureSlotSecondaryViewDismissed;
    Callback<void(int)> OnFurnitureSlotStatusGained;
    Callback<void(const std::vector<Ref<Reward>>&)> OnFurnitureRecycled;
    Callback<> OnFurniturePurchased;
};

} // namespace Pellory
