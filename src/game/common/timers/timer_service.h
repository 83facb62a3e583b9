#pragma once

#include "runtime/ref.h"

#include <vector>

namespace Pellory {

class AbstractTimerTracker;
struct TimerHelpRequest;

/// Decides for which timers the player can ask for help, watch a video, or help others.
class TimerService {
public:
    /// Whether the player can ask for help with timers: they must be in a crew, and their attributes must allow such
    /// help.
    static bool CanRequestHelp();
    /// Returns the player's own request for help with this timer, or null.
    static Ref<TimerHelpRequest> GetTimerHelpRequest(const AbstractTimerTracker& tracker);
    static bool CanRequestHelpForTimer(const AbstractTimerTracker& tracker);
    static bool CanSpeedupTimerWithVideo(const AbstractTimerTracker& tracker);

    /// Returns the requests of other players that this player can still help with. There are none before the login.
    static std::vector<Ref<TimerHelpRequest>> GetHelpableGroupHelpRequests();
    static int GetHelpableGroupHelpRequestCount();
};

} // namespace Pellory
