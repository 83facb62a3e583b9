#pragma once

#include "game/common/records/timer_base.h"

namespace Pellory {

/// A player's request that the members of their crew shorten a timer.
struct TimerHelpRequest : TimerBase {
    int userId = 0;
    std::string username;
    int avatarType = 0;
    int avatarId = 0;
    std::vector<int> helperUserIds;
    int maxHelpCount = 0;

    static void Describe(Fields<TimerHelpRequest>& fields);
};

class TimerHelpRequestExtension {
public:
    static int GetHelpCount(const TimerHelpRequest& request) { return static_cast<int>(request.helperUserIds.size()); }
    static bool IsFull(const TimerHelpRequest& request) { return GetHelpCount(request) >= request.maxHelpCount; }
    static bool CanBeHelpedBy(const TimerHelpRequest& request, int helperUserId);
};

} // namespace Pellory
