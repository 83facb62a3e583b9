#include "game/events/ui/errands/ui_duration_quest_service.h"

#include "game/common/player_facing_errors.h"
#include "game/core/api/calls_in_flight.h"
#include "game/events/model/errands/duration_quest_api.h"
#include "game/events/model/errands/duration_quest_store_utils.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// The quest types for which new errands are just being requested.
CallsInFlight refreshes;

} // namespace

void UIDurationQuestService::RefreshWithRewardedVideo(QuestType pool, const Ref<RewardedVideoDisplaySetting>& settings,
                                                      const ViewController& presentingViewController) {
    const int id = static_cast<int>(pool);
    if (!DurationQuestStoreUtils::CanRefreshWithRewardedVideo(pool) || refreshes.Contains(id))
        return;
    const auto onWatched = [pool, id] {
        if (refreshes.Contains(id))
            return;
        const auto ending = refreshes.Begin(id);
        DurationQuestService::RefreshWithRewardedVideo(pool, ending([](const Value&) {}),
                                                       ending(GetPlayerFacingFailureCallback()));
    };
    UIRewardedVideoService::ShowRewardedVideo(presentingViewController, "refresh_" + ToLower(ToText(pool)), settings,
                                              onWatched);
}

} // namespace Pellory
