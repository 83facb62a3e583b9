/*
 * Decides whether a level, tier and rarity satisfy the three conditions of an unlock, and
 * registers the fields of the unlock records. The check takes the common base record, so it works
 * for random and static unlocks alike. A piece is reduced to its three progressions, and each of
 * these goes through the same comparison. The result depends only on the arguments, so a caller
 * can also ask about values that no piece has yet.
 */
#include "game/equipment/records/equipment_attribute_unlock.h"

#include "game/equipment/records/user_equipment_instance.h"
#include "runtime/fields.h"

namespace Pellory {

void AbstractEquipmentAttributeUnlock::Describe(Fields<AbstractEquipmentAttributeUnlock>& fields) {
    fields.Add("condition_a", &AbstractEquipmentAttributeUnlock::conditionA)
        .Add("required_a", &AbstractEquipmentAttributeUnlock::requiredA)
        .Add("condition_b", &AbstractEquipmentAttributeUnlock::conditionB)
        .Add("required_b", &AbstractEquipmentAttributeUnlock::requiredB)
        .Add("condition_c", &AbstractEquipmentAttributeUnlock::conditionC)
        .Add("required_c", &AbstractEquipmentAttributeUnlock::requiredC)
        .Add("curve_input_offset", &AbstractEquipmentAttributeUnlock::curveInputOffset)
        .Add("sort_order", &AbstractEquipmentAttributeUnlock::sortOrder);
}

// This function hides the base record's `Describe`, so the conditions are included only through
// `Inherit`.
void EquipmentAttributeUnlock::Describe(Fields<EquipmentAttributeUnlock>& fields) {
    fields.Inherit<AbstractEquipmentAttributeUnlock>().Add("attribute_pool_id",
                                                           &EquipmentAttributeUnlock::attributePoolId);
}

void EquipmentAttributeUnlockStatic::Describe(Fields<EquipmentAttributeUnlockStatic>& fields) {
    fields.Inherit<AbstractEquipmentAttributeUnlock>()
        .Add("attribute_cluster_id", &EquipmentAttributeUnlockStatic::attributeClusterId)
        .Add("vector_2d", &EquipmentAttributeUnlockStatic::vector2d)
        .Add("vector_1d", &EquipmentAttributeUnlockStatic::vector1d);
}

// The text must match a constant exactly, including its case. An empty condition, the default in a
// new record, isn't `UNUSED` and therefore fails.
bool AbstractEquipmentAttributeUnlockExtension::MeetsCondition(std::string_view condition, int required, int current) {
    if (condition == EquipmentAttributeUnlockCondition::UNUSED)
        return true;
    if (condition == EquipmentAttributeUnlockCondition::EQUAL)
        return current == required;
    if (condition == EquipmentAttributeUnlockCondition::GREATER_THAN_OR_EQUAL)
        return current >= required;
    if (condition == EquipmentAttributeUnlockCondition::LESS_THAN_OR_EQUAL)
        return current <= required;
    // This client doesn't know the condition.
    return false;
}

// All three conditions must hold. If A requires at least 10, B is `UNUSED` and C must equal 3,
// then level 12, tier 1 and rarity 3 pass, but rarity 4 fails. `curveInputOffset` has no influence
// here.
bool AbstractEquipmentAttributeUnlockExtension::CanUnlockWithProgression(const AbstractEquipmentAttributeUnlock& unlock,
                                                                         int level, int tier, int rarity) {
    return MeetsCondition(unlock.conditionA, unlock.requiredA, level) &&
           MeetsCondition(unlock.conditionB, unlock.requiredB, tier) &&
           MeetsCondition(unlock.conditionC, unlock.requiredC, rarity);
}

bool AbstractEquipmentAttributeUnlockExtension::CanUnlockWithInstance(const AbstractEquipmentAttributeUnlock& unlock,
                                                                      const UserEquipmentInstance& piece) {
    return CanUnlockWithProgression(unlock, piece.aProgression, piece.bProgression, piece.cProgression);
}

} // namespace Pellory
