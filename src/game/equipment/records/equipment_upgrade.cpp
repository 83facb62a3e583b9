/*
 * Pairs the members of the experience, upgrade step and upgrade cost records with field names, and
 * contains two small helpers. One picks a step's minimum for a track, the other turns a cost row
 * into a `Reward`.
 */
#include "game/equipment/records/equipment_upgrade.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

void EquipmentXPCurveItem::Describe(Fields<EquipmentXPCurveItem>& fields) {
    fields.Add("xp_required", &EquipmentXPCurveItem::xpRequired).Add("active", &EquipmentXPCurveItem::active);
}

void EquipmentUpgradeTrackItem::Describe(Fields<EquipmentUpgradeTrackItem>& fields) {
    fields.Add("cost_time", &EquipmentUpgradeTrackItem::costTime)
        .Add("min_a", &EquipmentUpgradeTrackItem::minA)
        .Add("min_b", &EquipmentUpgradeTrackItem::minB)
        .Add("min_c", &EquipmentUpgradeTrackItem::minC)
        .Add("success_chance", &EquipmentUpgradeTrackItem::successChance)
        .Add("active", &EquipmentUpgradeTrackItem::active);
}

int EquipmentUpgradeTrackItemExtension::GetMinProgression(const EquipmentUpgradeTrackItem& step,
                                                          EquipmentProgressionType track) {
    // For a value other than the three tracks, `SelectByTrack` returns 0, which amounts to no
    // minimum.
    return SelectByTrack(track, step.minA, step.minB, step.minC);
}

void EquipmentUpgradeCost1DCurve::Describe(Fields<EquipmentUpgradeCost1DCurve>& fields) {
    fields.Add("curve_id", &EquipmentUpgradeCost1DCurve::curveId)
        .Add("progression_level", &EquipmentUpgradeCost1DCurve::progressionLevel)
        .Add("reward_type", &EquipmentUpgradeCost1DCurve::rewardType)
        .Add("reward_id", &EquipmentUpgradeCost1DCurve::rewardId)
        .Add("amount", &EquipmentUpgradeCost1DCurve::amount)
        .Add("consume_on_failure", &EquipmentUpgradeCost1DCurve::consumeOnFailure)
        .Add("active", &EquipmentUpgradeCost1DCurve::active);
}

Ref<Reward> EquipmentUpgradeCost1DCurveExtension::GetCost(const EquipmentUpgradeCost1DCurve& row) {
    // The row's amount is unsigned, but the reward's is signed. Saturating limits a larger amount
    // to the maximum of `int64_t`, where a plain cast would make it negative. `consumeOnFailure`
    // isn't passed on, so code that needs it must read the row.
    return New<Reward>(row.rewardType, row.rewardId, SaturatingCast<int64_t>(row.amount));
}

// The cost itself isn't here: "upgrade_cost_1d_curve_id" must match the `curveId` of
// `EquipmentUpgradeCost1DCurve` rows.
void EquipmentUpgradeCost2DCurve::Describe(Fields<EquipmentUpgradeCost2DCurve>& fields) {
    fields.Add("curve_id", &EquipmentUpgradeCost2DCurve::curveId)
        .Add("progression_level", &EquipmentUpgradeCost2DCurve::progressionLevel)
        .Add("upgrade_cost_1d_curve_id", &EquipmentUpgradeCost2DCurve::upgradeCost1dCurveId)
        .Add("active", &EquipmentUpgradeCost2DCurve::active);
}

} // namespace Pellory
