#pragma once

#include "game/inventory/records/resource.h"

namespace Pellory {

/// One point of a price curve: how much it costs to skip this number of seconds.
struct TimePricePoint {
    int64_t seconds = 0;
    /// The price in Gems or in a resource, depending on the list that contains this record.
    int points = 0;

    static void Describe(Fields<TimePricePoint>& fields);
};

/// The prices of speed-ups, and of other services that the tables do not list.
struct PricingConfig : Object {
    std::vector<TimePricePoint> timePointPrices;
    Dictionary<ResourceInfo::Type, std::vector<TimePricePoint>> timeResourcePrices;
    float minResourceConversionRate = 0;
    int marchSpeedupPointCost = 0;
    int rallyMarchSpeedupPointCost = 0;
    int marchSpeedupSpeedBonus = 0;
    std::vector<int> createGroupResources;
    int createGroupPoint = 0;
    std::optional<std::vector<int>> postGroupCommentResourcesCost;
    int recallPointCost = 0;
    std::vector<int> scoutRes1Costs;
    int usernameChangePointCost = 0;

    static void Describe(Fields<PricingConfig>& fields);
};

} // namespace Pellory
