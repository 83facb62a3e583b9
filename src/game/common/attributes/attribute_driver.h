#pragma once

#include "game/common/attributes/attribute_store.h"

namespace Pellory {

/// Turns one store's state into attribute sources. That store's constructor runs
/// `New<Driver>(*this)->OnStoreSetup()`, and the stores own the driver until a restart.
///
/// After any change the driver builds the whole of each source that it owns, usually with one
/// `MergeAttributes` for each thing that contributes, and writes it. It does so inside a
/// `TransactionScope` on `attributeStore`, so that observers hear once and see the new values.
template <class Store>
class AttributeDriver : public Object, public IStoreLifecycleObserver {
public:
    void OnStoreSetup() {
        attributeStore->AddLifecycleObserver(this);
        observedStore->AddLifecycleObserver(this);
        Setup();
    }

    void OnStoreTeardown() final { Teardown(); }

protected:
    explicit AttributeDriver(Store& store) : attributeStore(&AttributeStore::Instance()), observedStore(&store) {}

    /// Starts observing the store.
    virtual void Setup() = 0;
    /// Runs once for each of the two stores. Observations need no undoing: they go with the driver.
    virtual void Teardown() {}

    Handle<AttributeStore> attributeStore;
    Handle<Store> observedStore;
};

} // namespace Pellory
