#include "engine/frame/routine.h"

#include "runtime/console.h"

namespace Engine {
namespace {

constinit std::vector<Ref<RunningRoutine>> running;

} // namespace

Wait NextFrame() {
    return {};
}

Wait Seconds(double seconds) {
    return {.deadline = Deadline::In(seconds, TimeBase::Game)};
}

Wait RealSeconds(double seconds) {
    return {.deadline = Deadline::In(seconds, TimeBase::Real)};
}

Wait EndOfFrame() {
    return {.isForEndOfFrame = true};
}

Wait Until(std::function<bool()> condition) {
    return {.condition = std::move(condition)};
}

Routine Routine::From(std::function<Routine()> create) {
    co_await create();
}

Routine::WaitAwaiter Routine::promise_type::await_transform(Ref<Task> task) const {
    return {Until([task] { return !task || task->IsDone(); }), task};
}

void Routine::WaitAwaiter::await_suspend(Coroutine waiting) {
    RunningRoutine& runner = *waiting.promise().runner;
    runner.wait = std::move(wait);
    runner.waitingSinceFrame = Time::FrameCount();
}

void Routine::WaitAwaiter::await_resume() const {
    if (task)
        task->RethrowIfFailed();
}

void Routine::NestedAwaiter::await_suspend(Coroutine outer) {
    promise_type& promise = inner.coroutine.promise();
    promise.outer = outer;
    promise.runner = outer.promise().runner;
    promise.runner->activeCoroutine = inner.coroutine;
    promise.runner->continuesAtOnce = true;
}

void Routine::NestedAwaiter::await_resume() const {
    if (inner.coroutine && inner.coroutine.promise().error)
        std::rethrow_exception(inner.coroutine.promise().error);
}

void Routine::FinalAwaiter::await_suspend(Coroutine finished) const noexcept {
    const promise_type& promise = finished.promise();
    promise.runner->activeCoroutine = promise.outer;
    promise.runner->continuesAtOnce = static_cast<bool>(promise.outer);
}

RunningRoutine::RunningRoutine(Handle<Object> owner, Routine routine)
    : owner(std::move(owner)), routine(std::move(routine)), activeCoroutine(this->routine.coroutine) {
    if (!activeCoroutine)
        throw ArgumentError("The routine has been started already");
    activeCoroutine.promise().runner = this;
}

Ref<RunningRoutine> RunningRoutine::Start(Handle<Object> owner, Routine routine) {
    const Ref<RunningRoutine> started = New<RunningRoutine>(std::move(owner), std::move(routine));
    started->Begin();
    return started;
}

void RunningRoutine::Begin() {
    running.push_back(this);
    Step();
}

void RunningRoutine::Stop() {
    isStopping = true;
    if (!isStepping)
        Finish(nullptr);
}

void RunningRoutine::ResumeDue(bool isEndOfFrame) {
    // Resumes only the routines that exist now. Those that start during this loop are added at the end, and wait for
    // the next call of this function.
    for (size_t i = 0, count = running.size(); i < count; ++i)
        Ref(running[i])->ResumeIfDue(isEndOfFrame);
    std::erase_if(running, [](const Ref<RunningRoutine>& each) { return each->IsDone(); });
}

void RunningRoutine::StopAll() {
    while (!running.empty()) {
        for (const Ref<RunningRoutine>& each : std::exchange(running, {}))
            each->Stop();
    }
}

void RunningRoutine::ResumeIfDue(bool isEndOfFrame) {
    if (IsDone() || !owner)
        return Stop();
    if (wait.isForEndOfFrame != isEndOfFrame || !wait.deadline.HasPassed())
        return;
    // Even a wait of 0 seconds lasts until the next frame. A wait for a condition, or for the end of the frame, can end
    // in the same frame.
    if (!isEndOfFrame && !wait.condition && waitingSinceFrame == Time::FrameCount())
        return;
    try {
        // The condition is copied, because calling it may stop this routine, which would destroy the original.
        const std::function<bool()> condition = wait.condition;
        const bool isMet = !condition || condition();
        if (isMet && !IsDone())
            Step();
    } catch (const std::exception&) {
        Finish(std::current_exception());
    }
}

void RunningRoutine::Step() {
    const Ref<Object> keptOwner = owner.Lock();
    if (!keptOwner)
        return Stop();
    isStepping = true;
    // If a nested routine begins or ends, `resume` changes `activeCoroutine`, and sets `continuesAtOnce`, because this
    // needs no wait. When the outermost routine ends, `activeCoroutine` becomes null.
    do {
        continuesAtOnce = false;
        activeCoroutine.resume();
    } while (continuesAtOnce && !isStopping);
    isStepping = false;
    const bool hasEnded = !activeCoroutine;
    if (hasEnded)
        return Finish(routine.coroutine.promise().error);
    // During the step, `Stop` only sets `isStopping`. `owner` is null if it was destroyed, although `keptOwner` still
    // keeps its memory.
    if (isStopping || !owner)
        Stop();
}

void RunningRoutine::Finish(std::exception_ptr error) {
    if (!routine.coroutine)
        return;
    const Ref<RunningRoutine> keptAlive = this;
    // `activeCoroutine` is null once the outermost routine has ended.
    const bool ranToItsEnd = !activeCoroutine;
    wait = {};
    routine = Routine(nullptr);
    if (error) {
        // This only logs the error.
        RunAndLogErrors(owner.Get(), [&] { std::rethrow_exception(error); });
        Fail(std::move(error));
    } else {
        ranToItsEnd ? Complete() : Cancel();
    }
}

} // namespace Engine
