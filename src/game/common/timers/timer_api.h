#pragma once

#include "game/common/records/timer_type.h"
#include "net/base_api.h"

namespace Pellory {

class AbstractTimerTracker;

/// Asking for help with timers, and giving it. The outcome reaches `TimerStore`.
class TimerAPI : public BaseAPI {
public:
    static void GetTimerHelpRequests(RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {},
                                     bool retry = false);

    /// Does nothing, and calls neither callback, unless there is a tracker that can be helped and has not just asked.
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
