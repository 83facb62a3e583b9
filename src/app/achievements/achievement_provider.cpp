#include "app/achievements/achievement_provider.h"

#include "app/achievements/achievement_config_asset.h"
#include "platform/device/games_service.h"

namespace Nuvo {

void GoogleAchievementProvider::Initialize(Completion<void(bool)> onReady) {
    GamesService::Current().SignIn(onReady);
}

void GoogleAchievementProvider::Unlock(const AchievementData& achievement, Completion<void(bool)> onComplete) {
    GamesService& service = GamesService::Current();
    if (service.IsSignedIn() && !achievement.googleAchievementId.empty())
        service.UnlockAchievement(achievement.googleAchievementId, onComplete);
    else
        onComplete(/*success=*/false);
}

} // namespace Nuvo
