#pragma once

#include "runtime/namespaces.h"
#include "runtime/ref.h"

namespace Nuvo {

/// Is notified when the store that it was added to is torn down.
class IStoreLifecycleObserver {
public:
    virtual ~IStoreLifecycleObserver() = default;

    virtual void OnStoreTeardown() = 0;
};

/// Creates an object that observes `store`, such as a notification producer. The store owns it until it is torn down.
template <class Observer, class Store, class... Arguments>
void AddStoreObserver(Store& store, Arguments&&... arguments) {
    New<Observer>(store, std::forward<Arguments>(arguments)...)->OnStoreSetup();
}

} // namespace Nuvo
