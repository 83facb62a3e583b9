#pragma once

#include "game/common/records/timer_type.h"
#include "net/base_api.h"

namespace Pellory {

class AbstractTimerTracker;

/// Sends the calls with which players ask their crew for help with timers, and help others. `TimerStore` contains the
/// open requests for help.
class TimerAPI : public BaseAPI {
public:
    static void GetTimerHelpRequests(RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {},
                                     bool retry = false);

    /// Asks the crew for help with the timer. Does nothing, and runs neither callback, if the timer can't be helped or
    /// if the same call is still under way.
    static void RequestTimerHelps(const Ref<AbstractTimerTracker>& tracker, RemoteSuccessCallback<> success = {},
                                  RemoteFailureCallback<> failure = {}, bool retry = false);
    static void RequestTimerHelps(TimerType timerType, RemoteSuccessCallback<> success = {},
                                  RemoteFailureCallback<> failure = {}, std::optional<int64_t> scopeId = {},
                                  bool retry = false);

    static void SendTimerHelps(int recipientId, TimerType timerType, int slot, RemoteSuccessCallback<> success = {},
                               RemoteFailureCallback<> failure = {}, bool retry = false);
    static void SendTimerHelpsAll(RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {},
                                  bool retry = false);
};

} // namespace Pellory
