#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <optional>

namespace Pellory {

struct EquipmentSlotItemStyle : SharedRecord {
    std::string emptySlotPrefabAssetName;
    std::optional<std::string> slotDisplayName;
    std::string slotIconAssetName;
    std::optional<std::string> slotGroupDisplayName;

    static void Describe(Fields<EquipmentSlotItemStyle>& fields);
};

/// One furniture slot of a hero or a room.
struct EquipmentSlotItemView : SharedRecord {
    bool active = false;
    /// The key of a list of `EquipEligibilityGroupItem` rows in the tables. They say which level a hero or room must
    /// have before a piece can be put into this slot. Empty if any level is enough.
    std::string equipEligibilityGroupId;
    Ref<EquipmentSlotItemStyle> style;

    static void Describe(Fields<EquipmentSlotItemView>& fields);
};

class EquipmentSlotItemViewExtension {
public:
    static constexpr int UNREACHABLE_LEVEL = INT32_MAX;

    /// Returns the level that a hero or room needs to use a piece with this level, tier and rarity in this slot.
    /// Returns `UNREACHABLE_LEVEL` if no level is enough.
    static int GetMinEquippingEntityLevel(const EquipmentSlotItemView& slot, int furnitureLevel, int furnitureTier,
                                          int furnitureRarity);
    static std::string GetSlotNameOrDefault(const EquipmentSlotItemView& slot, const std::string& defaultValue);
};

struct ProgressionConditionType {
    static constexpr const char* LE = "LE";
    static constexpr const char* EQ = "EQ";
};

/// The level that a hero or room needs to use certain pieces of furniture in a slot. The level is `equipTargetLevel`.
/// The other members say for which pieces it applies, by their level (A), tier (B) and rarity (C).
struct EquipEligibilityGroupItem : SharedRecord {
    bool active = false;
    std::string groupId;
    std::optional<std::string> conditionA;
    std::optional<int> aValue;
    std::optional<std::string> conditionB;
    std::optional<int> bValue;
    std::optional<std::string> conditionC;
    std::optional<int> cValue;
    int equipTargetLevel = 0;

    static void Describe(Fields<EquipEligibilityGroupItem>& fields);
};

class EquipEligibilityGroupItemExtension {
public:
    static bool IsProgressionCriteriaMet(const EquipEligibilityGroupItem& item, int furnitureLevel, int furnitureTier,
                                         int furnitureRarity);

    /// Compares `current` with `target`. `predicate` is a value of `ProgressionConditionType`. Returns true if
    /// `predicate` or `target` isn't set.
    static bool EvaluateProgressionLevel(const std::optional<std::string>& predicate, int current,
                                         std::optional<int> target);
};

} // namespace Pellory
