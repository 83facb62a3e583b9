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

/// One slot of a hero's or a room's slot group.
struct EquipmentSlotItemView : SharedRecord {
    bool active = false;
    /// Empty when the slot asks for no level.
    std::string equipEligibilityGroupId;
    Ref<EquipmentSlotItemStyle> style;

    static void Describe(Fields<EquipmentSlotItemView>& fields);
};

class EquipmentSlotItemViewExtension {
public:
    static constexpr int UNREACHABLE_LEVEL = INT32_MAX;

    /// The level that a wearer needs for a piece with these track values.
    static int GetMinEquippingEntityLevel(const EquipmentSlotItemView& slot, int a, int b, int c);
    static std::string GetSlotNameOrDefault(const EquipmentSlotItemView& slot, const std::string& defaultValue);
};

struct ProgressionConditionType {
    static constexpr const char* LE = "LE";
    static constexpr const char* EQ = "EQ";
};

/// The level that a wearer needs for a piece whose three tracks meet these conditions.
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
    static bool IsProgressionCriteriaMet(const EquipEligibilityGroupItem& item, int a, int b, int c);

    /// True without a predicate or a target. An unknown predicate is logged and never holds.
    static bool EvaluateProgressionLevel(const std::optional<std::string>& predicate, int current,
                                         std::optional<int> target);
};

} // namespace Pellory
