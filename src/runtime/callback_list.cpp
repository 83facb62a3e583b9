#include "runtime/callback_list.h"

#include "runtime/hash_set.h"

#include <algorithm>

namespace Engine::Detail {

struct AnyCallbackList::State {
    static constexpr int minSweepCount = 16;

    HashSet<AnyCallback> callbacks;
    /// A copy of `callbacks`, over which notifications iterate. It is empty if `callbacks` has changed since the last
    /// notification. A notification that is still running keeps the old copy.
    std::shared_ptr<std::vector<AnyCallback>> snapshot = std::make_shared<std::vector<AnyCallback>>();
    int countForNextSweep = minSweepCount;

    void InvalidateSnapshot() {
        if (snapshot.use_count() > 1)
            snapshot = std::make_shared<std::vector<AnyCallback>>();
        else
            snapshot->clear();
    }

    /// Removes the callbacks that match, and returns them. The caller must keep them until it no longer uses the list.
    /// Destroying a callback also destroys what its lambda has captured, and this may change the list.
    template <class Predicate>
    [[nodiscard]] std::vector<AnyCallback> TakeWhere(Predicate predicate) {
        std::vector<AnyCallback> taken;
        std::ranges::copy_if(callbacks, std::back_inserter(taken), predicate);
        for (const AnyCallback& callback : taken)
            callbacks.Remove(callback);
        if (!taken.empty())
            InvalidateSnapshot();
        return taken;
    }

    /// Removes and returns the callbacks whose owner was destroyed. Also sets `countForNextSweep`.
    [[nodiscard]] std::vector<AnyCallback> TakeOrphans() {
        std::vector<AnyCallback> orphans = TakeWhere(&AnyCallback::IsOrphaned);
        countForNextSweep = std::max(minSweepCount, callbacks.Count() * 2);
        return orphans;
    }
};

AnyCallbackList::AnyCallbackList() = default;

AnyCallbackList::~AnyCallbackList() {
    Clear();
}

int AnyCallbackList::Count() const {
    if (!state)
        return 0;
    // Callbacks whose owner was destroyed don't count. They exist until the end of this function.
    const std::vector<AnyCallback> orphans = state->TakeOrphans();
    return state->callbacks.Count();
}

void AnyCallbackList::Clear() {
    state.reset();
}

void AnyCallbackList::RemoveOwnedBy(const Object& owner) {
    if (state)
        state->TakeWhere([&](const AnyCallback& each) { return each.IsOwnedBy(owner); }).clear();
}

bool AnyCallbackList::Add(const AnyCallback& callback) {
    if (!state)
        state = std::make_unique<State>();
    // From time to time, removes the callbacks whose owner was destroyed. They exist until the end of this function,
    // because their destructors may change this list.
    std::vector<AnyCallback> orphans;
    if (state->callbacks.Count() >= state->countForNextSweep)
        orphans = state->TakeOrphans();
    const bool isNew = state->callbacks.Add(callback);
    if (isNew)
        state->InvalidateSnapshot();
    return isNew;
}

bool AnyCallbackList::Remove(const AnyCallback& callback) {
    if (!state || !state->callbacks.Remove(callback))
        return false;
    state->InvalidateSnapshot();
    return true;
}

bool AnyCallbackList::Contains(const AnyCallback& callback) const {
    return state && !callback.IsOrphaned() && state->callbacks.Contains(callback);
}

AnyCallbackList::Snapshot AnyCallbackList::TakeSnapshot() const {
    if (!state || state->callbacks.IsEmpty())
        return nullptr;
    if (state->snapshot->empty())
        state->snapshot->assign(state->callbacks.begin(), state->callbacks.end());
    return state->snapshot;
}

} // namespace Engine::Detail
