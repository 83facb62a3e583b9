#pragma once

#include "game/equipment/model/equipment_service.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "ui/views/view_hash.h"

namespace Pellory {

class ViewWidgetPopulator;

/// Receives the piece that was in the slot before, or null, and the piece that is in it now.
using FurnitureChangeCallback = Callback<void(const Ref<UserEquipmentInstance>&, const Ref<UserEquipmentInstance>&)>;

/// One slot of a hero or a room, with functions for the popups that show this slot.
struct FurnitureSlot {
    /// Returns the piece in the slot, or null if the slot is empty. Throws `ArgumentError` if `entityType` is neither a
    /// hero nor a land.
    Ref<UserEquipmentInstance> Piece() const;
    std::string Name() const;

    /// Moves the home's camera to the slot, and dismisses views that are in the way, but not `popupToKeep`.
    void MoveCameraToSlot(ViewHash popupToKeep) const;
    /// Moves the home's camera back from the slot to the whole room.
    void MoveCameraBack() const;
    /// Dims everything in the focused room except the slot.
    void DimSurroundings() const;
    static void EndDimming();

    // `Fill` and `PutAway` need the popup from which the player changes the slot; `PopupOf` returns it. When the server
    // has accepted the change, they dismiss this popup and all other views in its layer.

    /// Returns the outermost view that contains `view`, or `view` itself. Call this before the call to the server,
    /// because `view` may no longer exist when the answer arrives.
    static ViewHash PopupOf(const ViewWidgetPopulator& view);

    /// Puts an unequipped piece into the slot. If there is a piece in the slot already, the new piece replaces it.
    void Fill(int64_t instanceId, const FurnitureChangeCallback& onFilled, ViewHash popupToClose) const;
    void PutAway(const UserEquipmentInstance& piece, ViewHash popupToClose) const;

    EntityType entityType = EntityType::Unknown;
    int entityId = EquipmentService::UNKNOWN_ENTITY_ID;
    std::string slotId;
};

} // namespace Pellory
