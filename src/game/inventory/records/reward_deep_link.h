#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

/// Links a reward to the store products that offer it.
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
