#include "engine/frame/main_thread.h"

#include "runtime/console.h"

#include <unistd.h>

#include <condition_variable>
#include <mutex>
#include <utility>
#include <vector>

namespace Engine {
namespace {

struct Mailbox {
    std::mutex mutex;
    std::condition_variable filled;
    std::vector<std::function<void()>> actions;

    std::vector<std::function<void()>> TakeAll() {
        const std::lock_guard lock(mutex);
        return std::exchange(actions, {});
    }
};

/// Returns the actions that wait for the main thread. The object is never destroyed, because other threads may post
/// actions while the program ends.
Mailbox& TheMailbox() {
    static auto* mailbox = new Mailbox;
    return *mailbox;
}

} // namespace

bool MainThread::IsCurrent() {
    // The main thread has the same id as the process.
    thread_local const bool isMain = gettid() == getpid();
    return isMain;
}

void MainThread::Run(std::function<void()> action) {
    if (IsCurrent())
        RunAndLogErrors(/*context=*/nullptr, action);
    else
        Post(std::move(action));
}

void MainThread::Post(std::function<void()> action) {
    Mailbox& mailbox = TheMailbox();
    const std::lock_guard lock(mailbox.mutex);
    mailbox.actions.push_back(std::move(action));
    mailbox.filled.notify_one();
}

bool MainThread::WaitForWork(TimeSpan limit) {
    Mailbox& mailbox = TheMailbox();
    std::unique_lock lock(mailbox.mutex);
    return mailbox.filled.wait_for(lock, std::chrono::duration<double>(limit.TotalSeconds()),
                                   [&] { return !mailbox.actions.empty(); });
}

void MainThread::RunPosted() {
    for (std::function<void()>& action : TheMailbox().TakeAll())
        RunAndLogErrors(/*context=*/nullptr, std::exchange(action, nullptr));
}

void MainThread::DropPosted() {
    TheMailbox().TakeAll();
}

} // namespace Engine
