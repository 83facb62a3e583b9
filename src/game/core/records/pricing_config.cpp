/*
 * Maps the price settings to their keys. The price curves are lists of TimePricePoint, which has
 * its own Describe, so one record type serves both the Gem curve and the curves for each resource.
 */
#include "game/core/records/pricing_config.h"

#include "runtime/fields.h"

namespace Pellory {

// For example, seconds 60 with points 5 means that skipping 60 seconds costs 5, in the currency of
// the enclosing list.
void TimePricePoint::Describe(Fields<TimePricePoint>& fields) {
    fields.Add("seconds", &TimePricePoint::seconds).Add("points", &TimePricePoint::points);
}

void PricingConfig::Describe(Fields<PricingConfig>& fields) {
    // Among these members, only postGroupCommentResourcesCost is optional, so only it can show
    // that its price was not given.
    fields.Add("time_point_prices", &PricingConfig::timePointPrices)
        .Add("time_resource_prices", &PricingConfig::timeResourcePrices)
        .Add("min_resource_conversion_rate", &PricingConfig::minResourceConversionRate)
        .Add("march_speedup_point_cost", &PricingConfig::marchSpeedupPointCost)
        .Add("rally_march_speedup_point_cost", &PricingConfig::rallyMarchSpeedupPointCost)
        .Add("march_speedup_speed_bonus", &PricingConfig::marchSpeedupSpeedBonus)
        .Add("create_group_resources", &PricingConfig::createGroupResources)
        .Add("create_group_point", &PricingConfig::createGroupPoint)
        .Add("post_group_comment_resources_cost", &PricingConfig::postGroupCommentResourcesCost)
        .Add("recall_point_cost", &PricingConfig::recallPointCost)
        .Add("scout_res1_costs", &PricingConfig::scoutRes1Costs)
        .Add("username_change_point_cost", &PricingConfig::usernameChangePointCost);
}

} // namespace Pellory
