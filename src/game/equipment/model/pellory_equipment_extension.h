#pragma once

#include "game/equipment/model/equipment_types.h"

#include <optional>

namespace Pellory {

struct Equipment;

/// What follows from a piece's catalogue record.
class PelloryEquipmentExtension {
public:
    static constexpr auto LEVEL_PROGRESSION_VECTOR = EquipmentProgressionType::A;
    static constexpr auto TIER_PROGRESSION_VECTOR = EquipmentProgressionType::B;
    static constexpr auto RARITY_PROGRESSION_VECTOR = EquipmentProgressionType::C;
    static constexpr const char* RARITY_PROGRESSION_REWARD_PROPERTY = "c_progression";
    static constexpr const char* IS_GIFTABLE_PROPERTY = "is_giftable";
    static constexpr const char* DEFAULT_UPGRADE_FAILURE_STRING = "Furniture is no longer usable.";

    static bool IsEquipable(const Equipment& equipment, EntityType entityType);
    static bool IsEquipable(const Equipment& equipment, EntityType entityType, std::string_view slotId);
    static bool IsSellable(const Equipment& equipment);
    static bool IsGiftable(const Equipment& equipment);

    /// Empty when upgrading the track is free.
    static std::string GetUpgradeCostCurveId(const Equipment& equipment, EquipmentProgressionType track);
    static std::optional<EquipmentProgressionType> GetUpgradeCostDeterminant(const Equipment& equipment,
                                                                             EquipmentProgressionType track);
};

} // namespace Pellory
