#pragma once

#include "observation/base_observable.h"

namespace Nuvo {

/// The part of `ObservableObject` that does not depend on the value's type.
class BaseObservableObject : public BaseObservable {
public:
    /// Calls the observers now, even inside a transaction: for a record that was changed in place.
    void NotifyObservers();

protected:
    void OnValueChanged();

private:
    bool HasChanges() const final { return hasChanged; }
    void ForgetChanges() final { hasChanged = false; }
    void AnnounceChanges() final;

    bool hasChanged = false;
};

/// One value that observers watch. Unlike with the collections, the error of an observer ends the
/// notification and reaches whoever set the value or committed.
template <class T>
class ObservableObject : public BaseObservableObject {
public:
    ObservableObject() = default;
    explicit ObservableObject(T initialVal) : val(std::move(initialVal)) {}

    const T& Val() const { return val; }
    operator const T&() const { return val; }

    /// A value equal to the present one is neither stored nor announced.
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
