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

/// By slot id.
using EquipmentSlotGroup = Dictionary<std::string, Ref<EquipmentSlotItemView>>;

/// Finds the slots of heroes and rooms. Where several groups hold a slot, the first in the table counts.
class EquipmentUtils {
public:
    using PiecesBySlot = Dictionary<std::string, std::vector<Ref<UserEquipmentInstance>>>;
    using EquipmentFilter = std::function<bool(const Equipment&)>;

    static const LocalizedString searchPopupTitle;
    static const LocalizedString searchPopupFurnitureDescription;
    static const LocalizedString searchPopupNoResults;

    static std::string GetEntityName(EntityType entityType, int entityId);

    /// Empty for what the tables lack. It lasts until they change.
    static const EquipmentSlotGroup& GetEquipmentSlotItemViewsForEntity(EntityType entityType, int entityId);
    /// These two are null without such a slot.
    static Ref<EquipmentSlotItemView> GetEquipmentSlotItem(EntityType entityType, int entityId,
                                                           const std::string& slotId);
    static Ref<EquipmentSlotItemView> GetSlotItemViewForSlotId(const std::string& slotId);
    static std::optional<int> GetLandIdFromEquipmentSlotItem(const std::string& slotId);

    /// The player's pieces of that type by the slot that they require, without those whose slot has been withdrawn.
    static PiecesBySlot GetListedPieces(const std::string& equipmentType, const EquipmentFilter& isListed = {});
    /// The same by the slots' names, which several may share.
    static PiecesBySlot GetListedPiecesBySlotName(const std::string& equipmentType,
                                                  const EquipmentFilter& isListed = {});

    /// The owned pieces that fit, worn or not.
    static std::vector<Ref<UserEquipmentInstance>> GetEquippableEquipmentInstancesInSlot(EntityType entityType,
                                                                                         const std::string& slotId);
    /// What is sold now and fits, whether or not the player may have it yet.
    static std::vector<Ref<EquipmentProduct>> GetProductsOnSaleForSlot(EntityType entityType,
                                                                       const std::string& slotId);
};

} // namespace Pellory
