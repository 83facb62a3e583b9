#include "runtime/callback_list.h"

#include "runtime/hash_set.h"

#include <algorithm>

namespace Engine::Detail {

struct AnyCallbackList::State {
    static constexpr int firstSweep = 16;

    HashSet<AnyCallback> callbacks;
    /// What passes walk. Empty when `callbacks` has changed since; a running pass keeps its own.
    std::shared_ptr<std::vector<AnyCallback>> snapshot = std::make_shared<std::vector<AnyCallback>>();
    int nextSweep = firstSweep;

    void Invalidate() {
        if (snapshot.use_count() > 1)
            snapshot = std::make_shared<std::vector<AnyCallback>>();
        else
            snapshot->clear();
    }

    void SweepOrphans() {
        if (callbacks.RemoveWhere([](const AnyCallback& callback) { return callback.IsOrphaned(); }) > 0)
            Invalidate();
        nextSweep = std::max(firstSweep, callbacks.Count() * 2);
    }
};

AnyCallbackList::AnyCallbackList() = default;
AnyCallbackList::~AnyCallbackList() = default;

int AnyCallbackList::Count() const {
    if (!state)
        return 0;
    state->SweepOrphans();
    return state->callbacks.Count();
}

void AnyCallbackList::Clear() {
    state.reset();
}

void AnyCallbackList::RemoveOwnedBy(const Object& owner) {
    if (state && state->callbacks.RemoveWhere([&](const AnyCallback& each) { return each.IsOwnedBy(owner); }) > 0)
        state->Invalidate();
}

bool AnyCallbackList::Add(const AnyCallback& callback) {
    if (!state)
        state = std::make_unique<State>();
    if (state->callbacks.Count() >= state->nextSweep)
        state->SweepOrphans();
    if (!state->callbacks.Add(callback))
        return false;
    state->Invalidate();
    return true;
}

bool AnyCallbackList::Remove(const AnyCallback& callback) {
    if (!state || !state->callbacks.Remove(callback))
        return false;
    state->Invalidate();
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
