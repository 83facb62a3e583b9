/*
 * Binds the keys of a campaign to its members; the token and both dates are optional, so a missing
 * one differs from an empty or zero value.
 */
#include "game/store/records/active_campaign.h"

#include "runtime/fields.h"

namespace Pellory {

void ActiveCampaign::Describe(Fields<ActiveCampaign>& fields) {
    fields.Add("campaign_id", &ActiveCampaign::campaignId)
        .Add("redeemed", &ActiveCampaign::redeemed)
        .Add("token", &ActiveCampaign::token)
        .Add("redeemed_date", &ActiveCampaign::redeemedDate)
        .Add("linked", &ActiveCampaign::linked)
        .Add("linked_date", &ActiveCampaign::linkedDate);
}

} // namespace Pellory
