#pragma once

#include "runtime/callback.h"

#include <exception>
#include <vector>

namespace Engine {

enum class TaskStatus { Pending, Succeeded, Failed, Cancelled };

/// Something that ends later, once: a routine, a load, work on another thread. A routine can
/// `co_await` it. Main thread only.
class Task : public Object {
public:
    /// One that has succeeded already.
    static Ref<Task> Completed();

    TaskStatus Status() const { return status; }
    bool IsDone() const { return status != TaskStatus::Pending; }
    bool Succeeded() const { return status == TaskStatus::Succeeded; }

    /// What it failed with; empty unless it did.
    std::string ErrorMessage() const;
    void RethrowIfFailed() const;

    /// Runs when the task ends, however it ends; at once if it has. What it throws is logged.
    void Then(Completion<> continuation);

    /// The first of these three to be called ends the task; later calls do nothing.
    void Complete() { End(TaskStatus::Succeeded, nullptr); }
    void Fail(std::exception_ptr reason) { End(TaskStatus::Failed, std::move(reason)); }
    void Cancel() { End(TaskStatus::Cancelled, nullptr); }

    /// Runs `work` and completes; or logs what it throws and fails with that.
    void EndWith(const std::function<void()>& work);
    /// Ends as another task, which is done, did.
    void EndAs(const Task& other) { End(other.status, other.error); }

private:
    void End(TaskStatus outcome, std::exception_ptr reason);

    TaskStatus status = TaskStatus::Pending;
    std::exception_ptr error;
    std::vector<Completion<>> continuations;
};

} // namespace Engine
