#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// The part of `ObservableObject` that does not depend on the value's type.
class BaseObservableObject : public BaseObservable {
public:
    /// Calls the observers immediately, even while a transaction is open. Use this after changing the fields of the
    /// record that is stored here.
    void NotifyObservers();

protected:
    void OnValueChanged();

private:
    bool HasChanges() const final { return hasChanged; }
    void ForgetChanges() final { hasChanged = false; }
    void AnnounceChanges() final;

    bool hasChanged = false;
};

/// A single observable value. If an observer throws, the remaining observers aren't called, and the exception reaches
/// the caller of `SetVal` or `CommitTransaction`. The observable collections only log such exceptions.
template <class T>
class ObservableObject : public BaseObservableObject {
public:
    ObservableObject() = default;
    explicit ObservableObject(T initialVal) : val(std::move(initialVal)) {}

    const T& Val() const { return val; }
    operator const T&() const { return val; }

    /// Sets the value and notifies the observers. Does nothing if `IsUnchanged` returns true for the old and the new
    /// value.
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
