#pragma once

#include "engine/frame/deadline.h"
#include "engine/frame/task.h"

#include <coroutine>
#include <functional>

namespace Engine {

class RunningRoutine;

/// What a routine waits for; make one with the functions below. Every wait lasts at least until
/// the next time that routines run, except an `Until` that holds already.
struct Wait {
    Deadline deadline = {};
    std::function<bool()> condition = {};
    bool isForEndOfFrame = false;
};

Wait NextFrame();
Wait Seconds(double seconds);
/// Ignores the time scale.
Wait RealSeconds(double seconds);
/// After this frame is drawn.
Wait EndOfFrame();
/// Tested once a frame.
Wait Until(std::function<bool()> condition);

/// Logic that spans frames, written as a coroutine that returns `Routine`. It does nothing until it
/// is started (`Component::StartRoutine`, `RunningRoutine::Start`) or awaited by another routine.
///
///     co_await Seconds(1);      // a Wait
///     co_await FadeOut();       // another routine, whose error passes on to this one
///     co_await task;            // a Ref to a Task; throws what the task failed with
///
/// Take parameters by value, since the caller's are gone after the first wait.
class [[nodiscard]] Routine {
public:
    class promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, nullptr)) {}
    Routine& operator=(Routine other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine() {
        if (frame)
            frame.destroy();
    }

    /// Runs a lambda that is a coroutine, keeping its captures for as long as it runs.
    static Routine From(std::function<Routine()> create);

private:
    friend class RunningRoutine;

    struct WaitAwaiter;
    struct NestedAwaiter;
    struct FinalAwaiter;

    explicit Routine(Frame frame) : frame(frame) {}

    Frame frame;
};

struct Routine::WaitAwaiter {
    bool await_ready() const { return wait.condition && wait.condition(); }
    void await_suspend(Frame waiting);
    void await_resume() const;

    Wait wait;
    Ref<Task> task;
};

struct Routine::NestedAwaiter {
    bool await_ready() const { return !inner.frame; }
    void await_suspend(Frame outer);
    void await_resume() const;

    Routine inner;
};

struct Routine::FinalAwaiter : std::suspend_always {
    void await_suspend(Frame finished) const noexcept;
};

class Routine::promise_type {
public:
    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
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
    Frame outer;
    std::exception_ptr error;
};

/// A routine that was started. As a task it succeeds when the routine ends, fails when it throws
/// (which is also logged), and is cancelled when it is stopped.
class RunningRoutine : public Task {
public:
    /// Runs the first step at once. The routine stops when `owner` is gone or destroyed.
    static Ref<RunningRoutine> Start(Handle<Object> owner, Routine routine);

    /// Its locals are destroyed at once; if it is in the middle of a step, at its next wait.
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
    /// The innermost nested routine, and whether it can go on at once.
    Routine::Frame current;
    bool canContinue = false;
    Wait wait;
    int64_t waitingSinceFrame = 0;
    bool isStepping = false;
    bool isStopping = false;
};

} // namespace Engine
