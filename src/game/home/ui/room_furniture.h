#pragma once

#include "game/equipment/model/equipment_store.h"
#include "game/home/ui/furniture_slot_events.h"

namespace Pellory {

struct EquipmentPreviewDatum;

/// What main rooms and bedrooms do alike with their furniture.
class RoomFurniture : public Object {
public:
    /// `onPreviewChanged` hears when a popup tries a piece out in one of the entity's slots, or ceases to.
    RoomFurniture(EntityType entityType, int entityId, Callback<> onPreviewChanged);
    ~RoomFurniture() override;

    /// Null unless a piece is being tried out.
    const Ref<EquipmentPreviewDatum>& Preview() const { return previewEquipment; }
    EquippedSlots WithPreview(EquippedSlots slots) const;

    /// Shows the piece, or for an empty slot of the player's own, what would fit. The room's events tell what follows.
    void PresentSlotPopup(FurnitureSlotEvents& room, const std::string& slotId, const Ref<UserEquipmentInstance>& piece,
                          bool scoutMode, const Callback<>& onWillPresent = {}) const;

private:
    void OnConstructed() override;
    void OnPreviewEquipmentUpdate(const Value& oldValue, const Value& newValue);

    EntityType entityType;
    int entityId;
    Callback<> onPreviewChanged;
    Ref<EquipmentPreviewDatum> previewEquipment;
};

} // namespace Pellory
