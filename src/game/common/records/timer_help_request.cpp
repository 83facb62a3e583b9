/*
 * Describes help requests and decides who may still help with one.
 */
#include "game/common/records/timer_help_request.h"

#include "runtime/fields.h"

#include <algorithm>

namespace Pellory {

void TimerHelpRequest::Describe(Fields<TimerHelpRequest>& fields) {
    fields.Inherit<TimerBase>()
        .Add("user_id", &TimerHelpRequest::userId)
        .Add("username", &TimerHelpRequest::username)
        .Add("avatar_type", &TimerHelpRequest::avatarType)
        .Add("avatar_id", &TimerHelpRequest::avatarId)
        .Add("helper_user_ids", &TimerHelpRequest::helperUserIds)
        .Add("max_help_count", &TimerHelpRequest::maxHelpCount);
}

bool TimerHelpRequestExtension::CanBeHelpedBy(const TimerHelpRequest& request, int helperUserId) {
    // Users can't help themselves or help twice. With a `maxHelpCount` of 3 and helpers 4 and 9,
    // user 5 may help, but user 9 may not.
    return !IsFull(request) && request.userId != helperUserId &&
           std::ranges::count(request.helperUserIds, helperUserId) == 0;
}

} // namespace Pellory
