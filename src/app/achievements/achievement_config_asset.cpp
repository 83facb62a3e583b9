#include "app/achievements/achievement_config_asset.h"

#include "runtime/fields.h"

namespace Nuvo {

void AchievementData::Describe(Fields<AchievementData>& fields) {
    fields.Add("achievementTarget", &AchievementData::achievementTarget)
        .Add("requiredValue", &AchievementData::requiredValue)
        .Add("googleAchievementId", &AchievementData::googleAchievementId)
        .Add("appleAchievementId", &AchievementData::appleAchievementId);
}

void AchievementConfigAsset::Describe(Fields<AchievementConfigAsset>& fields) {
    fields.Add("achievements", &AchievementConfigAsset::achievements);
}

std::vector<AchievementData>
AchievementConfigAsset::GetAllAchievementsByTargetAndValue(std::string_view achievementTarget,
                                                           int64_t fromValueExclusive, int64_t toValueInclusive) const {
    std::vector<AchievementData> found;
    for (const AchievementData& achievement : achievements) {
        if (achievement.achievementTarget == achievementTarget && fromValueExclusive < achievement.requiredValue &&
            achievement.requiredValue <= toValueInclusive)
            found.push_back(achievement);
    }
    return found;
}

} // namespace Nuvo
