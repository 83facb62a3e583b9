/*
 * Keeps the open help requests in step with the server. The constructor hooks the handler to
 * `timer_help_requests`, and the handler sorts each request by its user id into the player's or
 * the crewmates' dictionary.
 */
#include "game/common/timers/timer_store.h"

#include "app/stores/base_user_store.h"

namespace Pellory {

TimerStore::TimerStore() {
    storeTrx.AddAll(userHelpRequests, groupHelpRequests);
    AddResponseHook("timer_help_requests", {this, &TimerStore::OnTimerHelpRequestsUpdate});
}

void TimerStore::OnTimerHelpRequestsUpdate(const Dictionary<std::string, Ref<TimerHelpRequest>>& requests) {
    const Ref<GameUser> user = BaseUserStore::Instance().GetGameUser();
    for (const auto& [key, request] : requests) {
        const bool isOwnRequest = user && request && request->userId == user->userId;
        if (!request) {
            // A null value doesn't tell whose request it was, so the key is removed from both
            // dictionaries.
            userHelpRequests.Remove(key);
            groupHelpRequests.Remove(key);
        } else if (isOwnRequest) {
            userHelpRequests.Put(key, request);
        } else {
            groupHelpRequests.Put(key, request);
        }
    }
}

} // namespace Pellory
