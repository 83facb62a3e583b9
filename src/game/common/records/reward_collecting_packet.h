#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Reward;
struct UserRequirement;

/// The server's answer to a call that collects rewards.
struct RewardCollectingPacket : Object {
    std::vector<Ref<Reward>> collectedRewards;
    Dictionary<int64_t, Ref<UserRequirement>> userRequirements;
    std::optional<int64_t> mailReceiptId;

    static void Describe(Fields<RewardCollectingPacket>& fields);
};

} // namespace Pellory
