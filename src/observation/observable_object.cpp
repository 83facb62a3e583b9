#include "observation/observable_object.h"

namespace Nuvo {

void BaseObservableObject::NotifyObservers() {
    // An observer may destroy this observable. `self` is then null.
    const Handle<Object> self = this;
    const bool wasChanged = std::exchange(hasChanged, false);
    try {
        CallObservers();
    } catch (...) {
        // Makes the next commit notify all observers again, because those after the one that threw haven't been
        // notified.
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
