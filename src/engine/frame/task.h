#pragma once

#include "runtime/callback.h"

#include <exception>
#include <vector>

namespace Engine {

enum class TaskStatus { Pending, Succeeded, Failed, Cancelled };

/// An operation that ends later, such as a routine, a load, or work on another thread. A routine can `co_await` it.
/// Tasks can only be used on the main thread.
class Task : public Object {
public:
    /// Returns a task that has already succeeded.
    static Ref<Task> Completed();

    TaskStatus Status() const { return status; }
    bool IsDone() const { return status != TaskStatus::Pending; }
    bool Succeeded() const { return status == TaskStatus::Succeeded; }

    /// Returns the message of the error with which the task has failed. Empty if it has not failed.
    std::string ErrorMessage() const;
    void RethrowIfFailed() const;

    /// Adds a function that runs when the task ends, whether or not it succeeds. If the task has already ended, the
    /// function runs immediately. If the function throws, the error is logged.
    void Then(Completion<> continuation);

    /// This and the next two functions end the task. They have no effect if the task has already ended.
    void Complete() { End(TaskStatus::Succeeded, nullptr); }
    void Fail(std::exception_ptr reason) { End(TaskStatus::Failed, std::move(reason)); }
    void Cancel() { End(TaskStatus::Cancelled, nullptr); }

    /// Runs `work` and then completes the task. If `work` throws, the error is logged, and the task fails with it.
    void EndWith(const std::function<void()>& work);
    /// Ends the task in the same way as another task that has already ended.
    void EndAs(const Task& other) { End(other.status, other.error); }

private:
    void End(TaskStatus outcome, std::exception_ptr reason);

    TaskStatus status = TaskStatus::Pending;
    std::exception_ptr error;
    std::vector<Completion<>> continuations;
};

} // namespace Engine
