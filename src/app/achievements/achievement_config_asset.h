#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Nuvo {

struct AchievementData {
    static void Describe(Fields<AchievementData>& fields);

    /// The name under which the game reports its progress.
    std::string achievementTarget;
    int64_t requiredValue = 0;
    /// Empty where that service has no such achievement.
    std::string googleAchievementId;
    std::string appleAchievementId;
};

struct AchievementConfigAsset : Asset {
    static void Describe(Fields<AchievementConfigAsset>& fields);

    /// In the list's order.
    std::vector<AchievementData> GetAllAchievementsByTargetAndValue(std::string_view achievementTarget,
                                                                    int64_t fromValueExclusive,
                                                                    int64_t toValueInclusive) const;

    std::vector<AchievementData> achievements;
};

} // namespace Nuvo
