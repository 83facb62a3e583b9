#include "game/common/timers/timer_api.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "game/core/api/calls_in_flight.h"

#include <map>

namespace Pellory {

namespace {

/// Maps each timer type to the ids of the trackers for which `RequestTimerHelps` is waiting for the server's answer.
std::map<TimerType, CallsInFlight> helpRequests;

/// Returns the timer type that the server expects when the player asks the crew for help with a timer. It differs from
/// `timerType` only for timers that raise a rank.
TimerType HelpTimerTypeFor(TimerType timerType) {
    if (timerType == TimerType::ARTIFACT_RANK)
        return TimerType::ARTIFACT_LEVEL;
    return timerType == TimerType::HERO_RANK ? TimerType::HERO_TIER : timerType;
}

} // namespace

void TimerAPI::GetTimerHelpRequests(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/timer/get_timer_help_requests/", {}, success, failure, {.retry = retry});
}

void TimerAPI::RequestTimerHelps(const Ref<AbstractTimerTracker>& tracker, RemoteSuccessCallback<> success,
                                 RemoteFailureCallback<> failure, bool retry) {
    if (!tracker || !tracker->CanBeHelped() || helpRequests[tracker->GetTimerType()].Contains(tracker->Id()))
        return;
    // `endCallThen` wraps a callback, so that the call no longer counts as under way when the callback runs.
    const auto endCallThen = helpRequests[tracker->GetTimerType()].Begin(tracker->Id());
    // The server identifies the timer by its type and its scope, such as the room that is being built.
    RequestTimerHelps(tracker->GetTimerType(), endCallThen(success), endCallThen(failure), tracker->GetScopeId(),
                      retry);
}

void TimerAPI::RequestTimerHelps(TimerType timerType, RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                 std::optional<int64_t> scopeId, bool retry) {
    const DictionaryRef data{{"timer_type", HelpTimerTypeFor(timerType)}};
    if (scopeId)
        data.Set("scope_id", *scopeId);
    Call("game/timer/request_timer_helps/", data, success, failure, {.retry = retry, .useExistingConnection = true});
}

void TimerAPI::SendTimerHelps(int recipientId, TimerType timerType, int slot, RemoteSuccessCallback<> success,
                              RemoteFailureCallback<> failure, bool retry) {
    Call("game/timer/send_timer_helps/", {{"recipient_id", recipientId}, {"timer_type", timerType}, {"slot", slot}},
         success, failure, {.retry = retry, .useExistingConnection = true});
}

void TimerAPI::SendTimerHelpsAll(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/timer/send_timer_helps/", {}, success, failure, {.retry = retry, .useExistingConnection = true});
}

} // namespace Pellory
