#pragma once

#include "game/common/records/reward_type.h"
#include "runtime/value.h"

namespace Pellory {

/// Interface of the records that identify a reward or a cost by its type and id.
class ICloneableRewardInfo {
public:
    virtual ~ICloneableRewardInfo() = default;

    virtual RewardType GetRewardType() const = 0;
    virtual void SetRewardType(RewardType type) = 0;
    virtual int RewardId() const = 0;
    virtual void SetRewardId(int id) = 0;
    virtual std::optional<SharedDictionary> Properties() const { return std::nullopt; }

    /// Returns a copy of the same class. The copy shares the dictionary of `Properties` with the original.
    virtual Ref<ICloneableRewardInfo> Clone() const = 0;
};

/// A reward or a cost: a type, an id and an amount.
class ICloneableReward : public ICloneableRewardInfo {
public:
    virtual int64_t Amount() const = 0;
};

} // namespace Pellory
