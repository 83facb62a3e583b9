#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

class AbstractTimerTracker;
struct TimerHelpRequest;

/// Who may help with which timer.
class TimerService {
public:
    /// Whether the player is in a group and has both slots for help and something to gain from it.
    static bool CanRequestHelp();
    /// The player's own request for that timer, or null.
    static Ref<TimerHelpRequest> GetTimerHelpRequest(const AbstractTimerTracker& tracker);
    static bool CanRequestHelpForTimer(const AbstractTimerTracker& tracker);
    static bool CanSpeedupTimerWithVideo(const AbstractTimerTracker& tracker);

    /// The requests that the player can still help; none before the login.
    static std::vector<Ref<TimerHelpRequest>> GetHelpableGroupHelpRequests();
    static int GetHelpableGroupHelpRequestCount();
};

} // namespace Pellory
