#pragma once

#include "runtime/callback.h"

#include <memory>
#include <vector>

namespace Engine {

namespace Detail {

/// The part of `CallbackList` that does not depend on the signature.
class AnyCallbackList {
public:
    AnyCallbackList();
    /// Observers watch one list; a copy starts without any.
    AnyCallbackList(const AnyCallbackList&) : AnyCallbackList() {}
    AnyCallbackList& operator=(const AnyCallbackList&) { return *this; }
    ~AnyCallbackList();

    /// The callbacks whose owners are still there.
    int Count() const;
    bool IsEmpty() const { return Count() == 0; }

    void Clear();
    void RemoveOwnedBy(const Object& owner);

protected:
    using Snapshot = std::shared_ptr<const std::vector<AnyCallback>>;

    bool Add(const AnyCallback& callback);
    bool Remove(const AnyCallback& callback);
    bool Contains(const AnyCallback& callback) const;

    /// The callbacks as they are now, or null without any. Later changes leave it alone.
    Snapshot TakeSnapshot() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

} // namespace Detail

template <class Signature>
class CallbackList;

/// An ordered set of observers, the ground of `Event` and of the observables.
///
/// Observers are held weakly and dropped when their owners go. They may add, remove, notify, or
/// even delete the list from inside a notification: each pass sees the list as it was when the
/// pass began. A pass allocates nothing unless the list has grown since the last one.
template <class... Args>
class CallbackList<void(Args...)> : public Detail::AnyCallbackList {
public:
    using Observer = Callback<void(Args...)>;

    /// False when an equal callback is there already.
    bool Add(const Observer& callback) { return AnyCallbackList::Add(callback); }
    bool Remove(const Observer& callback) { return AnyCallbackList::Remove(callback); }
    bool Contains(const Observer& callback) const { return AnyCallbackList::Contains(callback); }

    /// A callback that throws, or is not set, ends the pass with its error.
    void Invoke(Args... args) const {
        ForEach([&](const AnyCallback& callback) { Call(callback, args...); });
    }

    /// Reaches every callback. `onError(error, wasSet)` hears of each that threw or was not set.
    template <class ErrorHandler>
    void InvokeSafe(ErrorHandler onError, Args... args) const {
        ForEach([&](const AnyCallback& callback) {
            try {
                Call(callback, args...);
            } catch (const std::exception& error) {
                onError(error, static_cast<bool>(callback));
            }
        });
    }

private:
    template <class Visitor>
    void ForEach(Visitor visit) const {
        const Snapshot snapshot = TakeSnapshot();
        if (!snapshot)
            return;
        Detail::CallGuard guard;
        for (const AnyCallback& callback : *snapshot) {
            guard.Guard(callback ? callback.body->owner : nullptr);
            if (!callback.IsOrphaned())
                visit(callback);
        }
    }

    static void Call(const AnyCallback& callback, Args... args) {
        if (!callback)
            Detail::ThrowNullCallback();
        callback.Dispatch<void, Args...>(std::forward<Args>(args)...);
    }
};

} // namespace Engine
