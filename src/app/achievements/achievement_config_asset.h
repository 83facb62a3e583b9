#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Nuvo {

struct AchievementData {
    static void Describe(Fields<AchievementData>& fields);

    /// The name under which the game reports the progress towards this achievement.
    std::string achievementTarget;
    int64_t requiredValue = 0;
    /// The ids of the achievement on both platforms. Empty if the platform doesn't have it.
    std::string googleAchievementId;
    std::string appleAchievementId;
};

struct AchievementConfigAsset : Asset {
    static void Describe(Fields<AchievementConfigAsset>& fields);

    /// Returns the achievements of this target whose required value lies in the given range. They are in the order of
    /// the list.
    std::vector<AchievementData> GetAllAchievementsByTargetAndValue(std::string_view achievementTarget,
                                                                    int64_t fromValueExclusive,
                                                                    int64_t toValueInclusive) const;

    std::vector<AchievementData> achievements;
};

} // namespace Nuvo
