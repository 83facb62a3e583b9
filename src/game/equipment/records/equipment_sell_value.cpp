/*
 * Pairs the members of the two sell value records with their field names. A two-dimensional row
 * holds no reward itself: it leads to the one-dimensional rows that do.
 */
#include "game/equipment/records/equipment_sell_value.h"

#include "game/common/records/reward_description.h"
#include "runtime/fields.h"

namespace Pellory {

void EquipmentSellValue1DCurve::Describe(Fields<EquipmentSellValue1DCurve>& fields) {
    fields.Add("curve_id", &EquipmentSellValue1DCurve::curveId)
        .Add("progression_level", &EquipmentSellValue1DCurve::progressionLevel)
        .Add("reward_type", &EquipmentSellValue1DCurve::rewardType)
        .Add("reward_id", &EquipmentSellValue1DCurve::rewardId)
        .Add("amount", &EquipmentSellValue1DCurve::amount)
        .Add("reward_descriptions", &EquipmentSellValue1DCurve::rewardDescriptions)
        .Add("active", &EquipmentSellValue1DCurve::active);
}

// Two curve ids appear here: "curve_id" is that of this two-dimensional curve, while
// "sell_value_1d_curve_id" must match the `curveId` of `EquipmentSellValue1DCurve` rows.
void EquipmentSellValue2DCurve::Describe(Fields<EquipmentSellValue2DCurve>& fields) {
    fields.Add("curve_id", &EquipmentSellValue2DCurve::curveId)
        .Add("progression_level", &EquipmentSellValue2DCurve::progressionLevel)
        .Add("sell_value_1d_curve_id", &EquipmentSellValue2DCurve::sellValue1dCurveId)
        .Add("active", &EquipmentSellValue2DCurve::active);
}

} // namespace Pellory
