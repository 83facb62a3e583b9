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
CallsInFlight refreshCalls;

} // namespace

void UIDurationQuestService::RefreshWithRewardedVideo(QuestType questType,
                                                      const Ref<RewardedVideoDisplaySetting>& settings,
                                                      const ViewController& presentingViewController) {
    const int id = static_cast<int>(questType);
    if (!DurationQuestStoreUtils::CanRefreshWithRewardedVideo(questType) || refreshCalls.Contains(id))
        return;
    const auto onWatched = [questType, id] {
        if (refreshCalls.Contains(id))
            return;
        // `endCallThen` wraps a callback, so that the call is marked as ended before it runs.
        const auto endCallThen = refreshCalls.Begin(id);
        DurationQuestService::RefreshWithRewardedVideo(questType, endCallThen([](const Value&) {}),
                                                       endCallThen(GetPlayerFacingFailureCallback()));
    };
    UIRewardedVideoService::ShowRewardedVideo(presentingViewController, "refresh_" + ToLower(ToText(questType)),
                                              settings, onWatched);
}

} // namespace Pellory
