#pragma once

#include <cstdint>
#include <string>

namespace Pellory {

class ICloneableRewardInfo;
struct Reward;

/// Compares the rewards and costs of products with what the player already owns.
class ProductRewardUtils {
public:
    /// Whether this client supports the type of the reward. The catalogue may contain unsupported types.
    static bool IsTypeSupported(const ICloneableRewardInfo& reward);
    /// Returns how much of the reward the player owns. Returns 0 if its type is unknown.
    static int64_t GetOwnedAmount(const ICloneableRewardInfo& reward);
    /// Formats a number of pieces, as in "×5" or "×0".
    static std::string FormatCount(int64_t count);
    /// Returns the address of the icon for a reward or cost of a supported type. Empty if it has none.
    static std::string IconOf(const ICloneableRewardInfo& reward);
    static bool IsSameThing(const ICloneableRewardInfo& a, const ICloneableRewardInfo& b);
    /// Whether the player would own at least `wanted.amount` of the reward after receiving the amount `offered`.
    static bool CoversMissingAmount(const Reward& wanted, int64_t offered);
};

} // namespace Pellory
