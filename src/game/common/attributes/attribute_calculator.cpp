#include "game/common/attributes/attribute_calculator.h"

#include "foundation/logging/logging.h"
#include "game/research/records/attribute.h"

namespace Pellory {

void AttributeCalculator::Clear() {
    for (auto& [number, group] : summationGroups)
        group.Clear();
    for (auto& [multiplicationGroup, sum] : boostSums)
        sum = 0;
    hasAdditionOrBonus = hasBoost = false;
}

void AttributeCalculator::AddAttribute(float value, const AttributeGroup& rule) {
    using enum AttributeMathType;
    // Boosts divide a value, such as a duration. Bonuses multiply the sum of a value and its additions. One calculation
    // can't have both boosts and additions or bonuses.
    if (rule.mathType == BOOST)
        hasBoost = true;
    else
        hasAdditionOrBonus = true;
    // Boosts or bonuses of the same multiplication group are added up, and the resulting factors are multiplied. Only
    // additions and bonuses have summation groups. Each of these groups is calculated separately, and the results are
    // added up.
    const int summationGroup = rule.summationGroup.value_or(0);
    const int multiplicationGroup = rule.multiplicationGroup.value_or(0);

    if (hasBoost && hasAdditionOrBonus)
        Logging::LogError("Boost and addition/bonus attributes cannot be combined! {0}", rule.attributeName);
    else if (rule.mathType == BOOST)
        boostSums[multiplicationGroup] += value;
    else if (rule.mathType == ADDITION)
        summationGroups[summationGroup].AddAddition(value);
    else if (rule.mathType == BONUS)
        summationGroups[summationGroup].AddMultiplication(value, multiplicationGroup);
}

float AttributeCalculator::Compute(float baseValue) const {
    if (hasAdditionOrBonus)
        return ComputeAdditionBonus(baseValue);
    return hasBoost ? ComputeBoost(baseValue) : baseValue;
}

float AttributeCalculator::ComputeAdditionBonus(float baseValue) const {
    float total = 0;
    // The base value belongs to group 0.
    for (const auto& [number, group] : summationGroups)
        total += group.ComputeGroup(number == 0 ? baseValue : 0);
    return total;
}

float AttributeCalculator::ComputeBoost(float baseValue) const {
    float divisor = 1;
    for (const auto& [multiplicationGroup, sum] : boostSums)
        divisor *= sum / DATA_PERCENT_BASE + 1;
    return baseValue / divisor;
}

void AttributeCalculator::SummationGroup::Clear() {
    additions.clear();
    for (auto& [multiplicationGroup, factor] : factors)
        factor = 1;
}

void AttributeCalculator::SummationGroup::AddMultiplication(float value, int multiplicationGroup) {
    float& factor = factors.try_emplace(multiplicationGroup, 1).first->second;
    factor += value / DATA_PERCENT_BASE;
}

float AttributeCalculator::SummationGroup::ComputeGroup(float groupBaseValue) const {
    float value = groupBaseValue;
    for (const float addition : additions)
        value += addition;
    for (const auto& [multiplicationGroup, factor] : factors)
        value *= factor;
    return value;
}

} // namespace Pellory
