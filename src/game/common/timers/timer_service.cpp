/*
 * Answers questions about help with timers from the player's attributes, their crew and the
 * dictionaries of `TimerStore`, and changes none of these. Asking for help with one timer needs
 * the general permission and no open request for that timer. For helping others, it starts from
 * the crewmates' requests and drops those that this player can't help with.
 */
#include "game/common/timers/timer_service.h"

#include "app/stores/base_user_store.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/timers/timer_store.h"
#include "game/groups/model/group_service.h"
#include "game/store/model/video/rewarded_video_service.h"

namespace Pellory {

bool TimerService::CanRequestHelp() {
    return GroupService::IsInGroup() && AttributeService::Query(PelloryAttributeGroups::TIMER_HELP_SLOTS) >= 1 &&
           AttributeService::Query(PelloryAttributeGroups::TIMER_HELP_AMOUNT) >= 1;
}

Ref<TimerHelpRequest> TimerService::GetTimerHelpRequest(const AbstractTimerTracker& tracker) {
    for (const auto& [key, request] : TimerStore::Instance().userHelpRequests) {
        // Compares the timers themselves, because the server chooses the keys and a tracker
        // doesn't tell which key its request has.
        if (TimerBaseExtension::IsEquivalentTo(*request, tracker))
            return request;
    }
    return nullptr;
}

bool TimerService::CanRequestHelpForTimer(const AbstractTimerTracker& tracker) {
    return CanRequestHelp() && !GetTimerHelpRequest(tracker);
}

bool TimerService::CanSpeedupTimerWithVideo(const AbstractTimerTracker&) {
    return !RewardedVideoService::HasReachedWatchLimitForType(RewardedVideoRewardType::SPEEDUP) &&
           RewardedVideoService::GetSpeedupTimeInSeconds() > 0;
}

std::vector<Ref<TimerHelpRequest>> TimerService::GetHelpableGroupHelpRequests() {
    const Ref<GameUser> user = BaseUserStore::Instance().GetGameUser();
    if (!user)
        return {};
    std::vector<Ref<TimerHelpRequest>> requests = TimerStore::Instance().groupHelpRequests.Values();
    // Filters only the local list, so the requests stay in the store.
    std::erase_if(requests, [&](const Ref<TimerHelpRequest>& request) {
        return !TimerHelpRequestExtension::CanBeHelpedBy(*request, user->userId);
    });
    return requests;
}

int TimerService::GetHelpableGroupHelpRequestCount() {
    return static_cast<int>(GetHelpableGroupHelpRequests().size());
}

} // namespace Pellory
