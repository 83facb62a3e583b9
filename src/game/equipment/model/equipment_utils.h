#pragma once

#include "foundation/localization/localized_string.h"
#include "game/equipment/records/equipment_slot.h"
#include "game/equipment/records/equipment_types.h"
#include "runtime/dictionary.h"

#include <functional>

namespace Pellory {

struct Equipment;
struct EquipmentProduct;
struct UserEquipmentInstance;

/// The furniture slots of a hero or a room. The keys are slot ids.
using EquipmentSlotGroup = Dictionary<std::string, Ref<EquipmentSlotItemView>>;

/// Finds the slots of heroes and rooms, and the furniture that fits them. If several slots have the same id, functions
/// that only receive this id use the first one.
class EquipmentUtils {
public:
    using PiecesBySlot = Dictionary<std::string, std::vector<Ref<UserEquipmentInstance>>>;
    using EquipmentFilter = std::function<bool(const Equipment&)>;

    static const LocalizedString searchPopupTitle;
    static const LocalizedString searchPopupFurnitureDescription;
    static const LocalizedString searchPopupNoResults;

    static std::string GetEntityName(EntityType entityType, int entityId);

    /// Returns the slots of a hero or a room, or none if the tables lack the hero or room. The reference is valid until
    /// the tables change.
    static const EquipmentSlotGroup& GetEquipmentSlotItemViewsForEntity(EntityType entityType, int entityId);
    /// This and the next function return the slot, and the third function returns the land that has the slot. All three
    /// return null if no such slot exists.
    static Ref<EquipmentSlotItemView> GetEquipmentSlotItem(EntityType entityType, int entityId,
                                                           const std::string& slotId);
    static Ref<EquipmentSlotItemView> GetSlotItemViewForSlotId(const std::string& slotId);
    static std::optional<int> GetLandIdFromEquipmentSlotItem(const std::string& slotId);

    /// Returns the player's pieces of this equipment type that `filter` accepts. The keys are the ids of the slots
    /// that the pieces require. Pieces without such a slot, or with an inactive one, are left out.
    static PiecesBySlot GetPiecesBySlot(const std::string& equipmentType, const EquipmentFilter& filter = {});
    /// Like `GetPiecesBySlot`, but the keys are the names of the slots, as `GetSlotNameOrDefault` returns them.
    /// Several slots may have the same name.
    static PiecesBySlot GetPiecesBySlotName(const std::string& equipmentType, const EquipmentFilter& filter = {});

    /// Returns the player's pieces that fit the slot, both equipped and unequipped.
    static std::vector<Ref<UserEquipmentInstance>> GetEquippableEquipmentInstancesInSlot(EntityType entityType,
                                                                                         const std::string& slotId);
    /// Returns the products on sale that fit the slot, whether or not the player meets their prerequisites.
    static std::vector<Ref<EquipmentProduct>> GetProductsOnSaleForSlot(EntityType entityType,
                                                                       const std::string& slotId);
};

} // namespace Pellory
