/*
 * Works out which level a hero or room needs before a piece may go into a slot, and which name a
 * slot shows. The slot's group id selects rows in the tables, each row is tested against the
 * piece's level, tier and rarity, and the lowest level among the matching rows is the result. The
 * remaining code pairs the records' members with field names.
 */
#include "game/equipment/records/equipment_slot.h"

#include "foundation/logging/logging.h"
#include "game/core/tables/tech_tree_store.h"
#include "runtime/fields.h"

namespace Pellory {

void EquipmentSlotItemStyle::Describe(Fields<EquipmentSlotItemStyle>& fields) {
    fields.Add("empty_slot_prefab_asset_name", &EquipmentSlotItemStyle::emptySlotPrefabAssetName)
        .Add("slot_display_name", &EquipmentSlotItemStyle::slotDisplayName)
        .Add("slot_icon_asset_name", &EquipmentSlotItemStyle::slotIconAssetName)
        .Add("slot_group_display_name", &EquipmentSlotItemStyle::slotGroupDisplayName);
}

void EquipmentSlotItemView::Describe(Fields<EquipmentSlotItemView>& fields) {
    fields.Add("active", &EquipmentSlotItemView::active)
        .Add("equip_eligibility_group_id", &EquipmentSlotItemView::equipEligibilityGroupId)
        .Add("style", &EquipmentSlotItemView::style);
}

int EquipmentSlotItemViewExtension::GetMinEquippingEntityLevel(const EquipmentSlotItemView& slot, int furnitureLevel,
                                                               int furnitureTier, int furnitureRarity) {
    // A slot without a group has no requirement. This must come before the lookup, which treats an
    // id without rows as an error.
    if (slot.equipEligibilityGroupId.empty())
        return 0;
    const auto* rows = TechTreeStore::Tables().equipEligibilityGroups.Find(slot.equipEligibilityGroupId);
    if (!rows) {
        Logging::LogError("Invalid eligibility group {0}", slot.equipEligibilityGroupId);
        // An unknown group closes the slot instead of opening it to all levels, as 0 would.
        return UNREACHABLE_LEVEL;
    }
    // Each row names the level that a hero or room needs for furniture of certain levels, tiers and rarities.
    int lowestLevel = UNREACHABLE_LEVEL;
    // If the rows that match a piece ask for levels 20 and 15, the result is 15. If none matches,
    // the initial `UNREACHABLE_LEVEL` remains.
    for (const Ref<EquipEligibilityGroupItem>& row : *rows) {
        if (EquipEligibilityGroupItemExtension::IsProgressionCriteriaMet(*row, furnitureLevel, furnitureTier,
                                                                         furnitureRarity))
            lowestLevel = std::min(lowestLevel, row->equipTargetLevel);
    }
    return lowestLevel;
}

std::string EquipmentSlotItemViewExtension::GetSlotNameOrDefault(const EquipmentSlotItemView& slot,
                                                                 const std::string& defaultValue) {
    if (!slot.style)
        return defaultValue;
    // The slot's own name takes precedence over the name of its group. A name that is set but
    // empty still counts as set.
    return slot.style->slotDisplayName.value_or(slot.style->slotGroupDisplayName.value_or(defaultValue));
}

void EquipEligibilityGroupItem::Describe(Fields<EquipEligibilityGroupItem>& fields) {
    fields.Add("active", &EquipEligibilityGroupItem::active)
        .Add("group_id", &EquipEligibilityGroupItem::groupId)
        .Add("condition_a", &EquipEligibilityGroupItem::conditionA)
        .Add("a_value", &EquipEligibilityGroupItem::aValue)
        .Add("condition_b", &EquipEligibilityGroupItem::conditionB)
        .Add("b_value", &EquipEligibilityGroupItem::bValue)
        .Add("condition_c", &EquipEligibilityGroupItem::conditionC)
        .Add("c_value", &EquipEligibilityGroupItem::cValue)
        .Add("equip_target_level", &EquipEligibilityGroupItem::equipTargetLevel);
}

bool EquipEligibilityGroupItemExtension::IsProgressionCriteriaMet(const EquipEligibilityGroupItem& item,
                                                                  int furnitureLevel, int furnitureTier,
                                                                  int furnitureRarity) {
    // A row with `LE` 10 for A, `EQ` 2 for B and nothing for C matches a piece of level 7 and tier
    // 2 with any rarity, but no piece of tier 3.
    return EvaluateProgressionLevel(item.conditionA, furnitureLevel, item.aValue) &&
           EvaluateProgressionLevel(item.conditionB, furnitureTier, item.bValue) &&
           EvaluateProgressionLevel(item.conditionC, furnitureRarity, item.cValue);
}

bool EquipEligibilityGroupItemExtension::EvaluateProgressionLevel(const std::optional<std::string>& predicate,
                                                                  int current, std::optional<int> target) {
    if (!predicate || !target)
        return true;
    if (*predicate == ProgressionConditionType::EQ)
        return current == *target;
    // The piece's value is on the left, so the target is an upper limit: with a target of 10, 10
    // passes and 11 doesn't.
    if (*predicate == ProgressionConditionType::LE)
        return current <= *target;
    // With an unknown predicate the row matches no piece, so it can't lower the level that the
    // slot requires.
    Logging::LogError("Invalid predicate condition type {0}.", *predicate);
    return false;
}

} // namespace Pellory
