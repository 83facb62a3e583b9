#include "engine/frame/scheduler.h"

#include "runtime/console.h"
#include "runtime/sort.h"

#include <algorithm>

namespace Engine {
namespace {

constinit std::vector<Ref<ScheduledCall>> calls;

} // namespace

Handle<ScheduledCall> Scheduler::After(double seconds, Callback<> callback, TimeBase base) {
    const Ref<ScheduledCall> call = calls.emplace_back(New<ScheduledCall>());
    call->callback = std::move(callback);
    call->deadline = Deadline::In(seconds, base);
    return call;
}

Handle<ScheduledCall> Scheduler::Repeat(double firstDelay, double period, Callback<> callback, TimeBase base) {
    const Handle<ScheduledCall> call = After(firstDelay, std::move(callback), base);
    call->period = std::max(period, 0.0);
    return call;
}

bool Scheduler::IsScheduled(const Callback<>& callback) {
    return std::ranges::any_of(calls,
                               [&](const auto& call) { return !call->IsCancelled() && call->callback == callback; });
}

void Scheduler::Cancel(const Callback<>& callback) {
    for (const Ref<ScheduledCall>& call : calls) {
        if (call->callback == callback)
            call->Cancel();
    }
}

void Scheduler::RunDue() {
    std::vector<Ref<ScheduledCall>> due;
    for (const Ref<ScheduledCall>& call : std::exchange(calls, {})) {
        const bool isCancelled = call->IsCancelled();
        const bool isOwnerGone = call->callback.IsOrphaned();
        if (isCancelled || isOwnerGone)
            continue;
        calls.push_back(call);
        if (call->deadline.HasPassed())
            due.push_back(call);
    }
    // The call that is overdue for the longest time comes first. Calls with different time bases have different clocks.
    SortBy(due, [](const auto& call) { return call->deadline.moment - Deadline::Now(call->deadline.timeBase); });

    for (const Ref<ScheduledCall>& call : due) {
        if (call->IsCancelled())
            continue;
        const bool runsOnce = call->period < 0;
        if (runsOnce) {
            call->Cancel();
        } else {
            call->deadline.moment += call->period;
            // If the next run is already due after a long frame, it is left out.
            if (call->deadline.HasPassed())
                call->deadline = Deadline::In(call->period, call->deadline.timeBase);
        }
        RunAndLogErrors(call->callback.Owner().Get(), call->callback);
    }
}

void Scheduler::Reset() {
    // Empties the list before the callbacks are destroyed, so that their destructors can use the scheduler.
    std::exchange(calls, {}).clear();
}

} // namespace Engine
