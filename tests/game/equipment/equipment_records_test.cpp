/*
 * Reads small JSON rows into equipment records and checks the static functions that interpret
 * them: which entity and slot a piece fits, which progression conditions hold, and how costs and
 * attributes are computed. The record and the numbers go in as arguments, so no store or server
 * takes part. Many rows leave out fields, and what an absent field means is part of what is
 * checked.
 */
#include "game/common/records/reward.h"
#include "game/equipment/model/pellory_equipment_extension.h"
#include "game/equipment/records/equipment.h"
#include "game/equipment/records/equipment_attribute.h"
#include "game/equipment/records/equipment_attribute_unlock.h"
#include "game/equipment/records/equipment_slot.h"
#include "game/equipment/records/equipment_upgrade.h"
#include "runtime/fields.h"
#include "tests/support/log_capture.h"

#include <gmock/gmock.h>

namespace Pellory {
namespace {

TEST(Equipment, ATrackIsReadByNameOrNumber) {
    // The letter and the number must lead to the same enum, so 65 has to remain the value of A.
    // The C track has no determinant here and gives nullopt.
    const auto piece = FromJson<Equipment>(R"({"a_upgrade_cost_determinant": "C", "b_upgrade_cost_determinant": 65})");
    using enum EquipmentProgressionType;
    EXPECT_EQ(PelloryEquipmentExtension::GetUpgradeCostDeterminant(piece, A), C);
    EXPECT_EQ(PelloryEquipmentExtension::GetUpgradeCostDeterminant(piece, B), A);
    EXPECT_EQ(PelloryEquipmentExtension::GetUpgradeCostDeterminant(piece, C), std::nullopt);
}

TEST(Equipment, FitsOnlyItsEntityAndSlot) {
    // The question is asked for Land and the slot "sofa". One mismatch is enough: the third row
    // requires entity type 2, as the accepted fifth row does, but is refused for its type hero.
    const std::pair<const char*, bool> cases[] = {
        {R"({"active": true})", true},
        {R"({"active": false})", false},
        {R"({"active": true, "equipment_type": "hero", "equipability": {"required_entity_type": 2}})", false},
        {R"({"active": true, "equipment_type": "land", "equipability": {"required_entity_type": 1}})", false},
        {R"({"active": true, "equipability": {"required_entity_type": 2, "required_slot_id": "sofa"}})", true},
        {R"({"active": true, "equipability": {"required_slot_id": ""}})", false},
    };
    for (const auto& [json, fits] : cases)
        EXPECT_EQ(PelloryEquipmentExtension::IsEquipable(FromJson<Equipment>(json), EntityType::Land, "sofa"), fits)
            << json;
}

TEST(EquipEligibilityGroupItem, MatchesWhenEveryStatedConditionHolds) {
    auto row = FromJson<EquipEligibilityGroupItem>(
        R"({"condition_a": "EQ", "condition_b": "EQ", "b_value": 2, "condition_c": "LE", "c_value": 3})");
    EXPECT_TRUE(EquipEligibilityGroupItemExtension::IsProgressionCriteriaMet(row, 9, 2, 3));
    EXPECT_FALSE(EquipEligibilityGroupItemExtension::IsProgressionCriteriaMet(row, 9, 1, 3));
    EXPECT_FALSE(EquipEligibilityGroupItemExtension::IsProgressionCriteriaMet(row, 9, 2, 4));

    LogCapture log;
    // 2 is at least 2, so the refusal comes from the unknown name and not from the numbers.
    row.conditionB = "GE";
    EXPECT_FALSE(EquipEligibilityGroupItemExtension::IsProgressionCriteriaMet(row, 9, 2, 3));
    EXPECT_THAT(log.TakeErrors(), testing::ElementsAre(testing::HasSubstr("Invalid predicate condition type GE.")));
}

TEST(EquipmentAttributeUnlock, NeedsAKnownConditionThatHoldsOnEveryTrack) {
    // Both limits are inclusive: 5 passes for A and 3 for B, while 4 fails for either. UNUSED puts
    // no limit on the third track.
    auto unlock = FromJson<EquipmentAttributeUnlockStatic>(R"({"condition_a": "GREATER_THAN_OR_EQUAL", "required_a": 5,
        "condition_b": "LESS_THAN_OR_EQUAL", "required_b": 3, "condition_c": "UNUSED"})");
    EXPECT_TRUE(AbstractEquipmentAttributeUnlockExtension::CanUnlockWithProgression(unlock, 5, 3, 1));
    EXPECT_FALSE(AbstractEquipmentAttributeUnlockExtension::CanUnlockWithProgression(unlock, 4, 3, 1));
    EXPECT_FALSE(AbstractEquipmentAttributeUnlockExtension::CanUnlockWithProgression(unlock, 5, 4, 1));
    unlock.conditionC = "";
    EXPECT_FALSE(AbstractEquipmentAttributeUnlockExtension::CanUnlockWithProgression(unlock, 5, 3, 1));
}

TEST(EquipmentCurves, AHugeCostStaysHuge) {
    const auto cost = [](uint64_t amount) {
        EquipmentUpgradeCost1DCurve row;
        row.amount = amount;
        return EquipmentUpgradeCost1DCurveExtension::GetCost(row)->amount;
    };
    // UINT32_MAX would turn negative in a 32-bit int, and UINT64_MAX would become -1 in a plain
    // cast to int64_t, so the amount has to be widened and capped.
    EXPECT_EQ(cost(UINT32_MAX), int64_t{UINT32_MAX});
    EXPECT_EQ(cost(UINT64_MAX), INT64_MAX);
}

TEST(EquipmentCurves, RescalingCutsTowardZeroBeforeItAdds) {
    // 7 * 15000 / 10000 is 10.5, cut to 10, and adding 2 makes 12. For -7 the cut gives -10 and
    // then -8; rounding down would give -11 and then -9.
    const auto curve = FromJson<EquipmentAttribute2DCurve>(R"({"scale": 15000, "addition": 2})");
    EXPECT_EQ(EquipmentAttribute2DCurveExtension::Transform(curve, 7), 12);
    EXPECT_EQ(EquipmentAttribute2DCurveExtension::Transform(curve, -7), -8);
}

} // namespace
} // namespace Pellory
