#include "foundation/routines/coroutine_runner.h"

namespace Nuvo {
namespace {

/// Runs `routine`, and stops it if `target` is destroyed or if this function itself is stopped.
Routine RunWhileAlive(Handle<Object> target, Routine routine) {
    struct Tether {
        ~Tether() { running->Stop(); }
        Ref<RunningRoutine> running;
    };
    const Tether tether{RunningRoutine::Start(target, std::move(routine))};
    co_await Until([&] { return tether.running->IsDone(); });
}

} // namespace

struct CoroutineRunner::CoroutineRecord : Object {
    void Stop() {
        isStopped = true;
        if (running)
            running->Stop();
    }

    Handle<Component> owner;
    CoroutineFunction function;
    /// Null until the routine waits for the first time, because `StartRoutine` only returns then. If `Stop` is called
    /// before that, `CoroutineRunner::Start` stops the routine as soon as it waits.
    Handle<RunningRoutine> running;
    bool isStopped = false;
};

void CoroutineRunner::StartCoroutine(const CoroutineFunction& function, const Handle<Component>& owner) {
    Start(function, owner, Routine::From(function));
}

void CoroutineRunner::StartCoroutineWithCompletionCallback(const CoroutineFunction& function,
                                                           const Handle<Component>& owner,
                                                           CoroutineUtility::IteratorCompletionCallback onComplete) {
    Start(function, owner, CoroutineUtility::IteratorWithCompletionCallback(function, std::move(onComplete)));
}

void CoroutineRunner::StopCoroutine(const CoroutineFunction& function, const Handle<Component>& owner) {
    if (const Ref<CoroutineRecord> record = Find(function, owner)) {
        std::erase(runningCoroutines, record);
        record->Stop();
    }
}

bool CoroutineRunner::IsCoroutineRunning(const Handle<Component>& owner, const CoroutineFunction& function,
                                         bool remove) {
    const Ref<CoroutineRecord> record = Find(function, owner);
    if (record && remove)
        std::erase(runningCoroutines, record);
    return record != nullptr;
}

std::vector<CoroutineFunction> CoroutineRunner::GetRunningCoroutines(const Handle<Component>& owner) {
    std::vector<CoroutineFunction> functions;
    for (const Ref<CoroutineRecord>& record : runningCoroutines) {
        // A routine also ends if the object whose member function it runs is destroyed.
        const bool hasLostObject = record->function.IsOrphaned();
        if (record->owner == OwnerOrRunner(owner) && !hasLostObject)
            functions.push_back(record->function);
    }
    return functions;
}

void CoroutineRunner::OnDestroy() {
    for (const Ref<CoroutineRecord>& record : std::exchange(runningCoroutines, {}))
        record->Stop();
    SingletonBehaviour::OnDestroy();
}

Routine CoroutineRunner::ExecuteCoroutine(Handle<CoroutineRunner> runner, Handle<CoroutineRecord> record,
                                          Routine routine) {
    co_await std::move(routine);
    if (runner)
        std::erase(runner->runningCoroutines, record);
}

Handle<Component> CoroutineRunner::OwnerOrRunner(const Handle<Component>& owner) {
    return owner ? owner : this;
}

Ref<CoroutineRunner::CoroutineRecord> CoroutineRunner::Find(const CoroutineFunction& function,
                                                            const Handle<Component>& owner) {
    // Forgets the routines that have ended because their owner was destroyed, or the object whose member function they
    // run.
    std::erase_if(runningCoroutines,
                  [](const Ref<CoroutineRecord>& each) { return !each->owner || each->function.IsOrphaned(); });
    for (const Ref<CoroutineRecord>& record : runningCoroutines) {
        if (record->owner == OwnerOrRunner(owner) && record->function == function)
            return record;
    }
    return nullptr;
}

// `routine` already contains the call of `function`.
void CoroutineRunner::Start(const CoroutineFunction& function, const Handle<Component>& owner, Routine routine) {
    if (function.IsOrphaned() || Find(function, owner))
        return;
    const Ref<CoroutineRecord> record = runningCoroutines.emplace_back(New<CoroutineRecord>());
    record->owner = OwnerOrRunner(owner);
    record->function = function;

    // `record->owner` runs the routine, so the routine stops when this component is destroyed. It also stops when the
    // object of `function` is destroyed.
    const Handle<Object> functionObject = function.Owner();
    const Handle<Object> neededObject = functionObject ? functionObject : record->owner.GetObject();
    record->running =
        record->owner->StartRoutine(RunWhileAlive(neededObject, ExecuteCoroutine(this, record, std::move(routine))));
    // `StartRoutine` returns null if the owner is inactive. Otherwise, it has run the beginning of the routine. If
    // `Stop` was called during this time, the routine still has to be stopped, because `running` wasn't set yet.
    if (!record->running)
        std::erase(runningCoroutines, record);
    else if (record->isStopped)
        record->Stop();
}

} // namespace Nuvo
