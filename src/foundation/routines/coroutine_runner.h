#pragma once

#include "foundation/routines/coroutine_utility.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace Nuvo {

/// Names a routine by its object and method, as in `{this, &RemoteClient::WatchTimeouts}`.
using CoroutineFunction = Callback<Routine()>;

/// Runs routines of which an owner may have one copy at most; `RunningRoutine::Start` runs any other.
/// No owner, or a destroyed one, means the runner itself.
///
/// A routine stops with its owner, with the runner, and with the object that its function is bound to.
class CoroutineRunner : public SingletonBehaviour<CoroutineRunner> {
public:
    /// Does nothing while the routine is recorded as running. One that threw, or that stopped because
    /// its owner was deactivated, stays recorded until `StopCoroutine`.
    void StartCoroutine(const CoroutineFunction& function, const Handle<Component>& owner = nullptr);

    /// The routine begins one frame later.
    void StartCoroutineWithCompletionCallback(const CoroutineFunction& function, const Handle<Component>& owner,
                                              CoroutineUtility::IteratorCompletionCallback onComplete);

    void StopCoroutine(const CoroutineFunction& function, const Handle<Component>& owner = nullptr);

    /// With `remove` it also forgets the record, but lets the routine go on.
    bool IsCoroutineRunning(const Handle<Component>& owner, const CoroutineFunction& function, bool remove = false);
    std::vector<CoroutineFunction> GetRunningCoroutines(const Handle<Component>& owner = nullptr);

protected:
    void OnDestroy() override;

private:
    struct Record;

    static Routine ExecuteCoroutine(Handle<CoroutineRunner> runner, Handle<Record> record, Routine routine);

    Handle<Component> Resolve(const Handle<Component>& owner);
    Ref<Record> Find(const CoroutineFunction& function, const Handle<Component>& owner);
    void Start(const CoroutineFunction& function, const Handle<Component>& owner, Routine routine);

    std::vector<Ref<Record>> runningCoroutines;
};

} // namespace Nuvo
