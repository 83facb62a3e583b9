/*
 * Implements copying, comparison, hashing and text output for rewards, and names their fields for
 * data.
 */
#include "game/common/records/reward.h"

#include "runtime/fields.h"
#include "runtime/format.h"

namespace Pellory {

Ref<ICloneableRewardInfo> Reward::Clone() const {
    // The constructor sets three fields only, so any other field that a copy should keep must be
    // assigned here.
    const auto copy = New<Reward>(rewardType, rewardId, amount);
    copy->properties = properties;
    return copy;
}

bool Reward::Equals(const Object& other) const {
    if (typeid(other) != typeid(*this))
        return false;
    const auto& reward = static_cast<const Reward&>(other);
    return rewardType == reward.rewardType && rewardId == reward.rewardId && amount == reward.amount &&
           instanceId == reward.instanceId;
}

int32_t Reward::GetHashCode() const {
    // Folds both halves of the amount into 32 bits. Rewards that differ only in `instanceId` share
    // a hash, and `Equals` tells them apart.
    return static_cast<int32_t>(rewardType) ^ rewardId ^ static_cast<int32_t>(amount ^ (amount >> 32));
}

std::string Reward::ToString() const {
    return Format("({0}, {1}, {2})", rewardType, rewardId, amount);
}

void Reward::Describe(Fields<Reward>& fields) {
    fields.Add("reward_type", &Reward::rewardType)
        .Add("reward_id", &Reward::rewardId)
        .Add("amount", &Reward::amount)
        .Add("properties", &Reward::properties)
        .Add("instance_id", &Reward::instanceId);
}

} // namespace Pellory
