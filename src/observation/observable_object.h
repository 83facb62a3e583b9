#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// The part of `ObservableObject` that does not depend on the value's type.
class BaseObservableObject : public BaseObservable {
public:
    /// Calls the observers now, even inside a transaction. This is for a stored record whose fields were changed in
    /// place.
    void NotifyObservers();

protected:
    void OnValueChanged();

private:
    bool HasChanges() const final { return hasChanged; }
    void ForgetChanges() final { hasChanged = false; }
    void AnnounceChanges() final;

    bool hasChanged = false;
};

/// A single observable value. Unlike in the observable collections, an exception from an observer ends the notification
/// and reaches the caller of `SetVal` or `CommitTransaction`.
template <class T>
class ObservableObject : public BaseObservableObject {
public:
    ObservableObject() = default;
    explicit ObservableObject(T initialVal) : val(std::move(initialVal)) {}

    const T& Val() const { return val; }
    operator const T&() const { return val; }

    /// Does nothing if the value is equal to the current one.
    void SetVal(T value) {
        if (IsUnchanged(val, value))
            return;
        std::swap(val, value);
        OnValueChanged();
    }

private:
    T val = T();
};

} // namespace Nuvo
