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

// With additions and bonuses, `Compute` calculates (base value + additions) * (1 + bonuses) for each summation group,
// and adds up the results. Only group 0 contains the base value. With boosts, the result is base value / (1 + boosts).
// Each multiplication group has a factor (1 + bonuses) or (1 + boosts) of its own.
void AttributeCalculator::AddAttribute(float value, const AttributeGroup& rule) {
    using enum AttributeMathType;
    if (rule.mathType == BOOST)
        hasBoost = true;
    else
        hasAdditionOrBonus = true;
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
