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
    /// The ids of this achievement in the services of Google and Apple. An id is empty if the service doesn't have the
    /// achievement.
    std::string googleAchievementId;
    std::string appleAchievementId;
};

struct AchievementConfigAsset : Asset {
    static void Describe(Fields<AchievementConfigAsset>& fields);

    /// Returns the achievements with this target whose required value lies in the given range, in the order of
    /// `achievements`.
    std::vector<AchievementData> GetAllAchievementsByTargetAndValue(std::string_view achievementTarget,
                                                                    int64_t fromValueExclusive,
                                                                    int64_t toValueInclusive) const;

    std::vector<AchievementData> achievements;
};

} // namespace Nuvo
