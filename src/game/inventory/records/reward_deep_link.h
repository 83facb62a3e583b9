#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

/// Names the products in the shop from which the player can get a certain reward.
struct RewardDeepLink : SharedRecord {
    struct Properties : Object {
        std::vector<std::string> productIds;
        std::vector<std::string> additionalProductIds;

        static void Describe(Fields<Properties>& fields);
    };

    RewardType rewardType{};
    int rewardId = 0;
    Ref<Properties> properties;

    static void Describe(Fields<RewardDeepLink>& fields);
};

} // namespace Pellory
