#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/dictionary.h"

#include <optional>

namespace Pellory {

struct Equipment;
struct EquipmentSlotItemView;
struct EquipmentUpgradeTrackItem;
struct EquipmentXPCurveItem;

/// Values derived from the record of one kind of furniture in the tables.
class PelloryEquipmentExtension {
public:
    static constexpr auto LEVEL_PROGRESSION_VECTOR = EquipmentProgressionType::A;
    static constexpr auto TIER_PROGRESSION_VECTOR = EquipmentProgressionType::B;
    static constexpr auto RARITY_PROGRESSION_VECTOR = EquipmentProgressionType::C;
    static constexpr const char* RARITY_PROGRESSION_REWARD_PROPERTY = "c_progression";
    static constexpr const char* IS_GIFTABLE_PROPERTY = "is_giftable";
    static constexpr const char* DEFAULT_UPGRADE_FAILURE_STRING = "Furniture is no longer usable.";

    /// Returns the equipment's record, even if it is inactive. Null if the tables lack it.
    static Ref<Equipment> Find(int64_t equipmentId);
    /// Returns the number that reward cards and gifts show for the rarity of furniture: 1 for the rarity 1, 3 for the
    /// rarity 2, 4 for the rarity 3, and so on.
    static int ToDisplayRarity(int rarity);

    static bool IsEquipable(const Equipment& equipment, EntityType entityType);
    static bool IsEquipable(const Equipment& equipment, EntityType entityType, std::string_view slotId);
    /// Whether the hero or room has the slot, and has reached the level that such a piece needs there.
    static bool IsEligibleToEquip(EntityType entityType, int entityId, const std::string& slotId, int furnitureLevel,
                                  int furnitureTier, int furnitureRarity);
    static Ref<EquipmentSlotItemView> GetRequiredSlotItemView(const Equipment& equipment);
    static bool IsSellable(const Equipment& equipment);
    static bool IsGiftable(const Equipment& equipment);

    /// Returns the upgrades of `track`. The key of each upgrade is the value that the track has after it. Empty if the
    /// tables have no upgrades.
    static const Dictionary<int, Ref<EquipmentUpgradeTrackItem>>& GetUpgradeTrack(const Equipment& equipment,
                                                                                  EquipmentProgressionType track);
    static Ref<EquipmentUpgradeTrackItem> GetUpgradeTrackItem(const Equipment& equipment,
                                                              EquipmentProgressionType track, int targetProgression);
    static int GetMaxProgression(const Equipment& equipment, EquipmentProgressionType track, int currentProgression);
    static const Dictionary<int, Ref<EquipmentXPCurveItem>>& GetXpCurve(const Equipment& equipment,
                                                                        EquipmentProgressionType track);
    static const Dictionary<int, Ref<EquipmentXPCurveItem>>& GetLevelXpCurve(const Equipment& equipment);

    /// Returns the id of the cost curve for raising `track`. Empty if raising it is free.
    static std::string GetUpgradeCostCurveId(const Equipment& equipment, EquipmentProgressionType track);
    static std::optional<EquipmentProgressionType> GetUpgradeCostDeterminant(const Equipment& equipment,
                                                                             EquipmentProgressionType track);
};

} // namespace Pellory
