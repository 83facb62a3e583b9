#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Cost;
struct Reward;

/// The entries of price buttons and cost rows. `amount` is how many are bought, and counts as at least one.
class CostListWidgetDataFactory {
public:
    /// Without a list there are no entries, while an empty one is free.
    using Costs = std::optional<std::vector<Ref<Cost>>>;

    /// A price in real money takes the place of the costs. With `hideMultipleCosts` the first stands for all.
    static ValueList PopulateCostListWidget(const Costs& costs, int64_t amount = 1,
                                            const std::optional<std::string>& iapPrice = {},
                                            bool hideMultipleCosts = false);
    /// For what was added up already.
    static ValueList PopulateTotalWidget(const std::vector<Ref<Reward>>& total);
    /// What the player owns of each.
    static ValueList PopulateOwnedCostListWidget(const Costs& costs, int64_t amount = 1);
};

} // namespace Pellory
