#pragma once

#include "game/equipment/records/user_equipment_instance.h"
#include "runtime/value.h"

namespace Pellory {

struct Reward;

/// Gets the piece that was in the slot, or null, and the piece that was put in.
using FurnitureChangeCallback = Callback<void(const Ref<UserEquipmentInstance>&, const Ref<UserEquipmentInstance>&)>;

// TODO(FurnitureSlotInventoryPopupPopulator): the popup itself.
/// What can go into one slot.
class FurnitureSlotInventoryPopupPopulator {
public:
    static ValueList BuildArgs(EntityType entityType, int entityId, const std::string& slotId,
                               const FurnitureChangeCallback& onEquipped = {},
                               const FurnitureChangeCallback& onPurchased = {}, bool triggerHomeEvents = false) {
        return {entityType, entityId, slotId, onEquipped, onPurchased, triggerHomeEvents};
    }
};

// TODO(FurnitureSlotPreviewPopupPopulator): the popup itself.
/// What is in one slot.
class FurnitureSlotPreviewPopupPopulator {
public:
    struct Options {
        Callback<> onSecondaryViewPresented = {};
        Callback<> onSecondaryViewDismissed = {};
        FurnitureChangeCallback onSwapped = {};
        FurnitureChangeCallback onPurchased = {};
        Callback<void(EquipmentProgressionType, int statusGained)> onUpgraded = {};
        Callback<void(const std::vector<Ref<Reward>>&)> onRecycled = {};
        /// Whether the popup leads the home to its slot.
        bool triggerHomeEvents = false;
        /// Shows another player's piece, read-only.
        bool scoutMode = false;
        Ref<UserEquipmentInstance> scoutEquipmentInstance = {};
    };

    static ValueList BuildArgs(EntityType entityType, int entityId, const std::string& slotId, const Options& options) {
        return {entityType,
                entityId,
                slotId,
                options.onSecondaryViewPresented,
                options.onSecondaryViewDismissed,
                options.onSwapped,
                options.onUpgraded,
                options.onRecycled,
                options.onPurchased,
                options.triggerHomeEvents,
                options.scoutMode,
                options.scoutEquipmentInstance};
    }
};

} // namespace Pellory
