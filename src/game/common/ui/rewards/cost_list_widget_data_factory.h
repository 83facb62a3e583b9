#pragma once

#include "runtime/value.h"

namespace Pellory {

struct Cost;
struct Reward;

/// Creates the entries of price buttons and of cost lists. `purchaseCount` is the number of things to buy. Values below
/// 1 count as 1.
class CostListWidgetDataFactory {
public:
    /// The costs of one thing. An empty list means that it is free. Null means that there is no price to show.
    using Costs = std::optional<std::vector<Ref<Cost>>>;

    /// Creates the entries for the price of `purchaseCount` things. If `iapPrice` is set, this price in real money is
    /// shown instead of the costs. With `hideMultipleCosts`, only the first cost is shown.
    static ListRef PopulateCostListWidget(const Costs& costs, int64_t purchaseCount = 1,
                                          const std::optional<std::string>& iapPrice = {},
                                          bool hideMultipleCosts = false);
    /// Creates the entries for costs that have already been added up.
    static ListRef PopulateTotalWidget(const std::vector<Ref<Reward>>& total);
    /// Creates entries that show how much the player owns, instead of how much they must pay.
    static ListRef PopulateOwnedCostListWidget(const Costs& costs, int64_t purchaseCount = 1);
};

} // namespace Pellory
