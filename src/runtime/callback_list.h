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
    /// Copying or assigning a list does not copy its observers.
    AnyCallbackList(const AnyCallbackList&) : AnyCallbackList() {}
    AnyCallbackList& operator=(const AnyCallbackList&) { return *this; }
    ~AnyCallbackList();

    /// Returns the number of callbacks, without those whose owner was destroyed.
    int Count() const;
    bool IsEmpty() const { return Count() == 0; }

    void Clear();
    void RemoveOwnedBy(const Object& owner);

protected:
    using Snapshot = std::shared_ptr<const std::vector<AnyCallback>>;

    bool Add(const AnyCallback& callback);
    bool Remove(const AnyCallback& callback);
    bool Contains(const AnyCallback& callback) const;

    /// Returns the callbacks that are in the list now. Later changes do not affect the result. Returns null if the list
    /// is empty.
    Snapshot TakeSnapshot() const;

private:
    struct State;
    std::unique_ptr<State> state;
};

} // namespace Detail

template <class Signature>
class CallbackList;

/// An ordered set of callbacks, which are called observers here. `Event` and the observables are based on it.
///
/// The list does not keep the owners of its observers alive, and it skips observers whose owner was destroyed. During a
/// notification, an observer may change the list, notify it again or even delete it. Each notification calls the
/// observers that were in the list when it began. The list copies them only if it has changed since the last
/// notification.
template <class... Args>
class CallbackList<void(Args...)> : public Detail::AnyCallbackList {
public:
    using Observer = Callback<void(Args...)>;

    /// Returns false if the list already contains an equal callback.
    bool Add(const Observer& callback) { return AnyCallbackList::Add(callback); }
    bool Remove(const Observer& callback) { return AnyCallbackList::Remove(callback); }
    bool Contains(const Observer& callback) const { return AnyCallbackList::Contains(callback); }

    /// Calls all observers in order. If one of them throws or is not set, the caller gets the error, and the observers
    /// after it are not called.
    void Invoke(Args... args) const {
        ForEach([&](const AnyCallback& callback) { Call(callback, args...); });
    }

    /// Calls all observers, even if some of them fail. Calls `onError(error, wasSet)` for each observer that throws or
    /// is not set.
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
