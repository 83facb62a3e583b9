#include "game/services/timers/timer_service.h"

#include "app/stores/base_user_store.h"
#include "game/services/timers/timer_store.h"

namespace Pellory {

bool TimerService::CanRequestHelp() {
    // TODO(GroupService): true when `IsInGroup` and `AttributeService::Query` gives at least 1, from a
    // base of 0, for both "timer_help_slots" and "timer_help_amount".
    return false;
}

Ref<TimerHelpRequest> TimerService::GetTimerHelpRequest(const AbstractTimerTracker& tracker) {
    for (const auto& [key, request] : TimerStore::Instance().userHelpRequests) {
        if (TimerBaseExtension::IsEquivalentTo(*request, tracker))
            return request;
    }
    return nullptr;
}

bool TimerService::CanRequestHelpForTimer(const AbstractTimerTracker& tracker) {
    return CanRequestHelp() && !GetTimerHelpRequest(tracker);
}

bool TimerService::CanSpeedupTimerWithVideo(const AbstractTimerTracker&) {
    // TODO(RewardedVideoService): true unless `HasReachedWatchLimitForType` for speed-ups, and while
    // `GetSpeedupTimeInSeconds` is above 0.
    return false;
}

std::vector<Ref<TimerHelpRequest>> TimerService::GetHelpableGroupHelpRequests() {
    const Ref<GameUser> user = BaseUserStore::Instance().GetGameUser();
    if (!user)
        return {};
    std::vector<Ref<TimerHelpRequest>> requests = TimerStore::Instance().groupHelpRequests.Values();
    std::erase_if(requests, [&](const Ref<TimerHelpRequest>& request) {
        return !TimerHelpRequestExtension::CanBeHelpedBy(*request, user->userId);
    });
    return requests;
}

int TimerService::GetHelpableGroupHelpRequestCount() {
    return static_cast<int>(GetHelpableGroupHelpRequests().size());
}

} // namespace Pellory
