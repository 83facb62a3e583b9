#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Cost;

/// The entries of price buttons and cost rows. `amount` is how many are bought, and counts as at least one.
class CostListWidgetDataFactory {
public:
    /// A price in real money takes the place of the costs. With `hideMultipleCosts` the first stands for all.
    static ValueList PopulateCostListWidget(const std::vector<Ref<Cost>>& costs, int64_t amount = 1,
                                            const std::optional<std::string>& iapPrice = {},
                                            bool hideMultipleCosts = false);
    /// What the player owns of each.
    static ValueList PopulateOwnedCostListWidget(const std::vector<Ref<Cost>>& costs, int64_t amount = 1);
};

} // namespace Pellory
