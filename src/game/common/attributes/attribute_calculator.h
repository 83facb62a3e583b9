#pragma once

#include "runtime/dictionary.h"

#include <map>

namespace Pellory {

struct AttributeGroup;

/// Combines the values of one query with its base value. The server repeats this in single
/// precision, so the order of the operations matters. Its groups are kept from query to query.
class AttributeCalculator {
public:
    static constexpr float DATA_PERCENT_BASE = 10000;

    void Clear();
    /// Once boosts have been mixed with the other kinds, every value is logged and dropped.
    /// A group number that the rule lacks counts as 0.
    void AddAttribute(float value, const AttributeGroup& rule);
    float Compute(float baseValue) const;

private:
    /// Its additions are summed, and the sum multiplied by each multiplication group's bonuses.
    class SummationGroup {
    public:
        void Clear();
        void AddAddition(float value) { additions.push_back(value); }
        void AddMultiplication(float value, int group);
        float ComputeGroup(float groupBaseValue) const;

    private:
        std::vector<float> additions;
        std::map<int, float> factors;
    };

    float ComputeAdditionBonus(float baseValue) const;
    float ComputeBoost(float baseValue) const;

    /// Group 0 carries the base value, so it always takes part.
    Dictionary<int, SummationGroup> summationGroups{{0, {}}};
    Dictionary<int, float> boostGroups;
    bool hasAdditionOrBonus = false;
    bool hasBoost = false;
};

} // namespace Pellory
