#pragma once

#include "game/equipment/model/equipment_store.h"
#include "game/home/ui/furniture_slot_events.h"

namespace Pellory {

struct EquipmentPreviewDatum;

/// Observes which furniture the player previews in a room, and opens the popups of the furniture slots. The populators
/// of main rooms and bedrooms use this class.
class RoomFurniture : public Object {
public:
    /// `onPreviewChanged` runs whenever the player begins, changes or ends a preview of furniture for this hero or
    /// room.
    RoomFurniture(EntityType entityType, int entityId, Callback<> onPreviewChanged);
    ~RoomFurniture() override;

    /// The furniture that the player previews, or null.
    const Ref<EquipmentPreviewDatum>& PreviewedPiece() const { return previewEquipment; }
    EquippedSlots WithPreviewedPiece(EquippedSlots slots) const;

    /// Opens the popup for `piece`, the furniture in the slot. If the player's own slot is empty, opens the list of
    /// furniture for it. Set `isNeighbourHome` in another player's home.
    void PresentSlotPopup(FurnitureSlotEvents& events, const std::string& slotId,
                          const Ref<UserEquipmentInstance>& piece, bool isNeighbourHome,
                          const Callback<>& onWillPresent = {}) const;

private:
    void OnConstructed() override;
    void OnPreviewEquipmentUpdate(const Value& oldValue, const Value& newValue);

    EntityType entityType;
    int entityId;
    Callback<> onPreviewChanged;
    Ref<EquipmentPreviewDatum> previewEquipment;
};

} // namespace Pellory
