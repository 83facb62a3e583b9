/*
 * Spreads the items of a batch over a few threads. `ForEach` queues the batch, the threads claim
 * its indices under the pool's mutex and run them without it, and the last one to finish posts the
 * batch to the main thread, which ends the task.
 */
#include "engine/frame/worker_pool.h"

#include "engine/frame/main_thread.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace Engine {
namespace {

struct Batch {
    std::function<void(int)> work;
    int count = 0;
    Ref<Task> task = New<Task>();
    int started = 0;
    int finished = 0;
    std::exception_ptr error;
};

void EndOnMainThread(std::shared_ptr<Batch> batch) {
    MainThread::Post(
        [batch = std::move(batch)] { batch->error ? batch->task->Fail(batch->error) : batch->task->Complete(); });
}

class Pool {
public:
    void Add(std::shared_ptr<Batch> batch) {
        const std::lock_guard lock(mutex);
        // Adds up to one thread per item. With 2 threads, a limit of 4 and 3 items, it adds 2.
        for (int i = 0; i < batch->count && threads.size() < maxThreads; ++i)
            threads.emplace_back([this](std::stop_token stop) { Serve(stop); });
        queue.push_back(std::move(batch));
        changed.notify_all();
    }

    void WaitUntilIdle() {
        std::unique_lock lock(mutex);
        // The queue alone isn't enough, because a batch leaves it when its last item is claimed,
        // not finished.
        changed.wait(lock, [&] { return queue.empty() && busy == 0; });
    }

private:
    void Serve(std::stop_token stop) {
        std::unique_lock lock(mutex);
        // After a stop request, this still returns true until the queue is empty.
        while (changed.wait(lock, stop, [&] { return !queue.empty(); })) {
            // This reference is dropped while the mutex is held, so the last thread to finish
            // holds the only one left among the threads.
            std::shared_ptr<Batch> batch = queue.front();
            const int index = batch->started++;
            if (batch->started == batch->count)
                queue.pop_front();
            ++busy;
            lock.unlock();
            std::exception_ptr error = RunItem(*batch, index);
            lock.lock();
            --busy;
            if (!batch->error)
                std::swap(batch->error, error);
            // The thread that finishes last passes the batch on to the main thread. So the batch, and everything that
            // its work has captured, is destroyed on the main thread.
            if (++batch->finished == batch->count)
                EndOnMainThread(std::move(batch));
            changed.notify_all();
        }
    }

    static std::exception_ptr RunItem(const Batch& batch, int index) {
        try {
            batch.work(index);
            return nullptr;
        } catch (const std::exception&) {
            return std::current_exception();
        }
    }

    std::mutex mutex;
    std::condition_variable_any changed;
    std::deque<std::shared_ptr<Batch>> queue;
    int busy = 0;
    // Declared after the mutex and the queue, so the threads are joined before those are
    // destroyed.
    std::vector<std::jthread> threads;
    const size_t maxThreads = std::clamp(std::thread::hardware_concurrency(), 2u, 8u);
};

Pool& ThePool() {
    static Pool pool;
    return pool;
}

} // namespace

Ref<Task> WorkerPool::Run(std::function<void()> work) {
    return ForEach(1, [work = std::move(work)](int) { work(); });
}

Ref<Task> WorkerPool::ForEach(int count, std::function<void(int)> work) {
    auto batch = std::make_shared<Batch>();
    batch->work = std::move(work);
    batch->count = count;
    const Ref<Task> task = batch->task;
    // An empty batch must skip the queue, because `started` would go from 0 to 1 and never equal a
    // count of 0.
    count > 0 ? ThePool().Add(std::move(batch)) : EndOnMainThread(std::move(batch));
    return task;
}

void WorkerPool::WaitUntilIdle() {
    ThePool().WaitUntilIdle();
}

} // namespace Engine
