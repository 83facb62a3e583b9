#pragma once

#include "game/equipment/model/equipment_service.h"
#include "game/equipment/records/user_equipment_instance.h"
#include "ui/views/view_hash.h"

namespace Pellory {

class ViewWidgetPopulator;

/// Gets the piece that was in the slot, or null, and the piece that was put in.
using FurnitureChangeCallback = Callback<void(const Ref<UserEquipmentInstance>&, const Ref<UserEquipmentInstance>&)>;

/// One slot of a hero or a room, as the popups about it know it.
struct FurnitureSlot {
    /// What is in it, or null.
    Ref<UserEquipmentInstance> Piece() const;
    std::string Name() const;

    /// Brings the home to the slot, and closes whatever lies over it but `popup`.
    void ShowInHome(ViewHash popup) const;
    /// Lets the home return from the slot to its room.
    void HideInHome() const;
    /// Dims all else in the room that has the focus.
    void FocusInHome() const;
    static void UnfocusInHome();

    // A bubble that asks for one of these may be closed by the answer, so they know only the popup that it lies in. At
    // the end they close that with all of its layer, unless the player has left it already.

    /// The view, or the one that it lies in, to be asked at the tap.
    static ViewHash PopupOf(const ViewWidgetPopulator& view);

    /// Puts a piece that is not in use into the slot, in place of what is there.
    void Fill(int64_t instanceId, const FurnitureChangeCallback& onFilled, ViewHash popup) const;
    void PutAway(const UserEquipmentInstance& piece, ViewHash popup) const;

    EntityType entityType = EntityType::Unknown;
    int entityId = EquipmentService::UNKNOWN_ENTITY_ID;
    std::string slotId;
};

} // namespace Pellory
