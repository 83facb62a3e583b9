#pragma once

#include <cstdint>

namespace Pellory {

class ICloneableRewardInfo;
struct Reward;

/// Compares what a product gives or costs with what the player has and wants.
class ProductRewardUtils {
public:
    /// The catalogue may name kinds of reward that this client does not know.
    static bool IsKnown(const ICloneableRewardInfo& reward);
    /// None of an unknown kind.
    static int64_t GetOwnedAmount(const ICloneableRewardInfo& reward);
    static bool IsSameThing(const ICloneableRewardInfo& a, const ICloneableRewardInfo& b);
    /// Whether the offered amount is what the player lacks, or more.
    static bool MakesUpFor(const Reward& wanted, int64_t offered);
};

} // namespace Pellory
