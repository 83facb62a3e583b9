/*
 * Maps a link from a reward, given by type and id, to its shop products. The product lists sit in
 * a nested object with its own field list.
 */
#include "game/inventory/records/reward_deep_link.h"

#include "runtime/fields.h"

namespace Pellory {

void RewardDeepLink::Properties::Describe(Fields<Properties>& fields) {
    fields.Add("product_ids", &Properties::productIds).Add("additional_product_ids", &Properties::additionalProductIds);
}

void RewardDeepLink::Describe(Fields<RewardDeepLink>& fields) {
    fields.Add("reward_type", &RewardDeepLink::rewardType)
        .Add("reward_id", &RewardDeepLink::rewardId)
        .Add("properties", &RewardDeepLink::properties);
}

} // namespace Pellory
