#include "observation/observable_object.h"

namespace Nuvo {

void BaseObservableObject::NotifyObservers() {
    const Handle<Object> self = this;
    const bool wasChanged = std::exchange(hasChanged, false);
    try {
        CallObservers();
    } catch (...) {
        // Some observers have not heard; the next commit tells them.
        if (self && wasChanged)
            hasChanged = true;
        throw;
    }
}

void BaseObservableObject::OnValueChanged() {
    hasChanged = true;
    OnChanged();
}

void BaseObservableObject::AnnounceChanges() {
    NotifyObservers();
}

} // namespace Nuvo
