#pragma once

#include "game/equipment/records/equipment_types.h"
#include "runtime/dictionary.h"

#include <optional>

namespace Pellory {

struct Equipment;
struct EquipmentSlotItemView;
struct EquipmentUpgradeTrackItem;
struct EquipmentXPCurveItem;

/// What follows from a piece's catalogue record.
class PelloryEquipmentExtension {
public:
    static constexpr auto LEVEL_PROGRESSION_VECTOR = EquipmentProgressionType::A;
    static constexpr auto TIER_PROGRESSION_VECTOR = EquipmentProgressionType::B;
    static constexpr auto RARITY_PROGRESSION_VECTOR = EquipmentProgressionType::C;
    static constexpr const char* RARITY_PROGRESSION_REWARD_PROPERTY = "c_progression";
    static constexpr const char* IS_GIFTABLE_PROPERTY = "is_giftable";
    static constexpr const char* DEFAULT_UPGRADE_FAILURE_STRING = "Furniture is no longer usable.";

    /// Active or not; null when the tables lack it.
    static Ref<Equipment> Find(int64_t equipmentId);
    /// The screens have no rarity 2, so higher ones show as one more.
    static int ToDisplayRarity(int rarity);

    static bool IsEquipable(const Equipment& equipment, EntityType entityType);
    static bool IsEquipable(const Equipment& equipment, EntityType entityType, std::string_view slotId);
    /// Whether the entity has that slot, and the level for a piece with these track values in it.
    static bool IsEligibleToEquip(EntityType entityType, int entityId, const std::string& slotId, int a, int b, int c);
    static Ref<EquipmentSlotItemView> GetRequiredSlotItemView(const Equipment& equipment);
    static bool IsSellable(const Equipment& equipment);
    static bool IsGiftable(const Equipment& equipment);

    /// The tracks and curves go by the track's value, and are empty when the tables lack them.
    static const Dictionary<int, Ref<EquipmentUpgradeTrackItem>>& GetUpgradeTrack(const Equipment& equipment,
                                                                                  EquipmentProgressionType track);
    static Ref<EquipmentUpgradeTrackItem> GetUpgradeTrackItem(const Equipment& equipment,
                                                              EquipmentProgressionType track, int targetProgression);
    static int GetMaxProgression(const Equipment& equipment, EquipmentProgressionType track, int currentProgression);
    static const Dictionary<int, Ref<EquipmentXPCurveItem>>& GetXpCurve(const Equipment& equipment,
                                                                        EquipmentProgressionType track);
    static const Dictionary<int, Ref<EquipmentXPCurveItem>>& GetLevelXpCurve(const Equipment& equipment);

    /// Empty when upgrading the track is free.
    static std::string GetUpgradeCostCurveId(const Equipment& equipment, EquipmentProgressionType track);
    static std::optional<EquipmentProgressionType> GetUpgradeCostDeterminant(const Equipment& equipment,
                                                                             EquipmentProgressionType track);
};

} // namespace Pellory
