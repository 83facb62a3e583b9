#include "app/achievements/achievement_controller.h"

#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_provider.h"
#include "runtime/fields.h"

namespace Nuvo {

void AchievementController::Describe(Fields<AchievementController>& fields) {
    fields.Add("config", &AchievementController::config);
}

void AchievementController::OnStart() {
    provider = New<GoogleAchievementProvider>();
    provider->Initialize({this, &AchievementController::OnProviderReady});
}

void AchievementController::TryUnlock(const std::string& achievementTarget, int64_t value,
                                      Completion<void(bool)> onComplete) {
    if (!isInitialized)
        return onComplete(/*isUnlocked=*/false);
    const int64_t* lastChecked = targetValueLastChecked.Find(achievementTarget);
    const bool isAlreadyChecked = lastChecked && value <= *lastChecked;
    if (isAlreadyChecked)
        return; // In contrast to the other cases, `onComplete` doesn't run at all.

    const std::vector<AchievementData> earned =
        config->GetAllAchievementsByTargetAndValue(achievementTarget, lastChecked ? *lastChecked : MIN_VALUE, value);
    if (earned.empty())
        return onComplete(/*isUnlocked=*/false);
    for (const AchievementData& achievement : earned)
        provider->Unlock(achievement, onComplete);
    targetValueLastChecked.Set(achievementTarget, value);
}

} // namespace Nuvo
