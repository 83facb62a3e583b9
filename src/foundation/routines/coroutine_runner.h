#pragma once

#include "foundation/routines/coroutine_utility.h"
#include "foundation/singletons/singleton_behaviour.h"

namespace Nuvo {

/// Identifies a routine by its object and its function, as in `{this, &InternetConnectionController::CheckRepeatedly}`.
using CoroutineFunction = Callback<Routine()>;

/// Runs routines. It doesn't start a routine that already counts as running for the same owner. To run a routine
/// several times at once, use `RunningRoutine::Start`. If a caller passes no owner, or one that is already destroyed,
/// this runner is the owner.
///
/// A routine stops if its owner, the runner or the object of its function is destroyed.
class CoroutineRunner : public SingletonBehaviour<CoroutineRunner> {
public:
    /// Starts a routine, unless this owner is already running it. If the routine throws an error, or ends because its
    /// owner was deactivated, it still counts as running. It can't start again until `StopCoroutine` or
    /// `IsCoroutineRunning` removes it.
    void StartCoroutine(const CoroutineFunction& function, const Handle<Component>& owner = nullptr);

    /// Starts a routine in the next frame, unless this owner is already running it. `onComplete` runs when the routine
    /// has ended.
    void StartCoroutineWithCompletionCallback(const CoroutineFunction& function, const Handle<Component>& owner,
                                              CoroutineUtility::IteratorCompletionCallback onComplete);

    void StopCoroutine(const CoroutineFunction& function, const Handle<Component>& owner = nullptr);

    /// Whether this owner is already running the routine, so that `StartCoroutine` doesn't start it again. If `remove`
    /// is true, the runner forgets the routine: it continues, but can be started again.
    bool IsCoroutineRunning(const Handle<Component>& owner, const CoroutineFunction& function, bool remove = false);
    std::vector<CoroutineFunction> GetRunningCoroutines(const Handle<Component>& owner = nullptr);

protected:
    void OnDestroy() override;

private:
    struct CoroutineRecord;

    static Routine ExecuteCoroutine(Handle<CoroutineRunner> runner, Handle<CoroutineRecord> record, Routine routine);

    Handle<Component> OwnerOrRunner(const Handle<Component>& owner);
    Ref<CoroutineRecord> Find(const CoroutineFunction& function, const Handle<Component>& owner);
    void Start(const CoroutineFunction& function, const Handle<Component>& owner, Routine routine);

    std::vector<Ref<CoroutineRecord>> runningCoroutines;
};

} // namespace Nuvo
