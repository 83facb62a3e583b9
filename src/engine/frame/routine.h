#pragma once

#include "engine/frame/deadline.h"
#include "engine/frame/task.h"

#include <coroutine>
#include <functional>

namespace Engine {

class RunningRoutine;

/// Says what a routine waits for. The functions below create it. Even a wait of 0 seconds lasts until the next frame.
struct Wait {
    Deadline deadline = {};
    std::function<bool()> condition = {};
    bool isForEndOfFrame = false;
};

Wait NextFrame();
Wait Seconds(double seconds);
/// Waits in real time, so the time scale has no effect.
Wait RealSeconds(double seconds);
/// Waits until this frame has been drawn.
Wait EndOfFrame();
/// Waits until the condition is met. The condition is checked immediately, and then once in each frame.
Wait Until(std::function<bool()> condition);

/// Logic that can take several frames, written as a coroutine that returns `Routine`. It does nothing until it is
/// started by `Component::StartRoutine` or `RunningRoutine::Start`, or until another routine awaits it. A routine can
/// await these things:
///
///     co_await Seconds(1);      // a Wait
///     co_await FadeOut();       // another routine. Throws its error if it fails
///     co_await task;            // a Ref to a Task. Throws its error if it fails
///
/// A routine should take its parameters by value, because the caller's objects may be gone after the first wait.
class [[nodiscard]] Routine {
public:
    class promise_type;
    using Coroutine = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : coroutine(std::exchange(other.coroutine, nullptr)) {}
    Routine& operator=(Routine other) noexcept {
        std::swap(coroutine, other.coroutine);
        return *this;
    }
    ~Routine() {
        if (coroutine)
            coroutine.destroy();
    }

    /// Returns a routine that runs a lambda, which must be a coroutine. The lambda's captures are kept until the
    /// routine ends.
    static Routine From(std::function<Routine()> create);

private:
    friend class RunningRoutine;

    struct WaitAwaiter;
    struct NestedAwaiter;
    struct FinalAwaiter;

    explicit Routine(Coroutine coroutine) : coroutine(coroutine) {}

    Coroutine coroutine;
};

struct Routine::WaitAwaiter {
    bool await_ready() const { return wait.condition && wait.condition(); }
    void await_suspend(Coroutine waiting);
    void await_resume() const;

    Wait wait;
    Ref<Task> task;
};

struct Routine::NestedAwaiter {
    bool await_ready() const { return !inner.coroutine; }
    void await_suspend(Coroutine outer);
    void await_resume() const;

    Routine inner;
};

struct Routine::FinalAwaiter : std::suspend_always {
    void await_suspend(Coroutine finished) const noexcept;
};

class Routine::promise_type {
public:
    Routine get_return_object() { return Routine(Coroutine::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    FinalAwaiter final_suspend() const noexcept { return {}; }
    void return_void() const {}
    void unhandled_exception() { error = std::current_exception(); }

    WaitAwaiter await_transform(Wait wait) const { return {std::move(wait), nullptr}; }
    WaitAwaiter await_transform(Ref<Task> task) const;
    NestedAwaiter await_transform(Routine inner) const { return {std::move(inner)}; }

private:
    friend class Routine;
    friend class RunningRoutine;

    RunningRoutine* runner = nullptr;
    Coroutine outer;
    std::exception_ptr error;
};

/// A routine that was started. It is also a task, which succeeds when the routine ends, fails when the routine throws,
/// and is cancelled when the routine is stopped. If it throws, the error is logged.
class RunningRoutine : public Task {
public:
    /// Starts a routine, which immediately runs up to its first wait. The routine stops when `owner` no longer exists.
    static Ref<RunningRoutine> Start(Handle<Object> owner, Routine routine);

    /// Stops the routine and destroys its local variables. If the routine is running at this moment, this happens at
    /// its next wait.
    void Stop();

private:
    friend class Component;
    friend class FrameLoop;
    friend class Routine;
    template <class T, class... Args>
    friend auto New(Args&&...);

    RunningRoutine(Handle<Object> owner, Routine routine);

    static void ResumeDue(bool isEndOfFrame);
    static void StopAll();

    void Begin();
    void ResumeIfDue(bool isEndOfFrame);
    void Step();
    void Finish(std::exception_ptr error);

    Handle<Object> owner;
    Routine routine;
    /// The coroutine that runs or waits at this moment. If a routine awaits another routine, this is the inner one.
    /// `continuesAtOnce` says whether it can continue without a wait.
    Routine::Coroutine activeCoroutine;
    bool continuesAtOnce = false;
    Wait wait;
    int64_t waitingSinceFrame = 0;
    bool isStepping = false;
    bool isStopping = false;
};

} // namespace Engine
