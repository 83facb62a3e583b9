#pragma once

#include "runtime/dictionary.h"

#include <map>

namespace Pellory {

struct AttributeGroup;

/// Calculates the value of an attribute group from its base value and the attributes that change it. The server does
/// the same calculation in single precision, so the order of the operations matters.
class AttributeCalculator {
public:
    static constexpr float DATA_PERCENT_BASE = 10000;

    void Clear();
    /// Adds the value of one attribute to the calculation. `rule.mathType` says whether it counts as an addition, a
    /// bonus or a boost. Boosts can't be combined with the other two kinds. If they are, an error is logged, and some
    /// of the values are ignored.
    void AddAttribute(float value, const AttributeGroup& rule);
    float Compute(float baseValue) const;

private:
    /// The additions and bonuses whose rules have the same `summationGroup` number. `ComputeGroup` adds the additions
    /// to the base value, and multiplies the sum by the factors of the bonuses.
    class SummationGroup {
    public:
        void Clear();
        void AddAddition(float value) { additions.push_back(value); }
        void AddMultiplication(float value, int multiplicationGroup);
        float ComputeGroup(float groupBaseValue) const;

    private:
        std::vector<float> additions;
        /// Maps each multiplication group to its factor.
        std::map<int, float> factors;
    };

    float ComputeAdditionBonus(float baseValue) const;
    float ComputeBoost(float baseValue) const;

    /// Maps each `summationGroup` number to the additions and bonuses whose rules have this number. Group 0 always
    /// exists, because the base value is added to it.
    Dictionary<int, SummationGroup> summationGroups{{0, {}}};
    Dictionary<int, float> boostSums;
    bool hasAdditionOrBonus = false;
    bool hasBoost = false;
};

} // namespace Pellory
