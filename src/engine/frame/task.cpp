/*
 * Implements how a task ends and tells others. All outcomes go through `End`, where the first one
 * wins, and a failure is kept as the thrown exception itself.
 */
#include "engine/frame/task.h"

#include "runtime/console.h"

namespace Engine {

Ref<Task> Task::Completed() {
    const Ref<Task> task = New<Task>();
    task->Complete();
    return task;
}

std::string Task::ErrorMessage() const {
    try {
        RethrowIfFailed();
        return {};
    } catch (const std::exception& reason) {
        return reason.what();
    }
}

void Task::RethrowIfFailed() const {
    if (error)
        std::rethrow_exception(error);
}

void Task::Then(Completion<> continuation) {
    if (IsDone())
        RunAndLogErrors(/*context=*/nullptr, continuation);
    else
        continuations.push_back(std::move(continuation));
}

void Task::EndWith(const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& reason) {
        Console::LogException(reason);
        Fail(std::current_exception());
    }
    // This has no effect if the task has failed.
    Complete();
}

void Task::End(TaskStatus outcome, std::exception_ptr reason) {
    if (IsDone())
        return;
    // A continuation may release the last other reference to this task.
    const Ref<Task> keptAlive = this;
    status = outcome;
    error = std::move(reason);
    // The list is taken out first. As the status is already set, a continuation that calls `Then`
    // here runs its function immediately and adds nothing.
    for (const Completion<>& continuation : std::exchange(continuations, {}))
        RunAndLogErrors(/*context=*/nullptr, continuation);
}

} // namespace Engine
