#pragma once

#include "game/common/attributes/attribute_store.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {

/// Turns one store's state into attribute sources. That store's constructor runs
/// `New<Driver>(*this)->OnStoreSetup()`, and the stores own the driver until a restart.
///
/// After any change, also of the tables, the driver builds the whole of each source that it owns, usually with one
/// `MergeAttributes` for each thing that contributes, and writes it.
template <class Store>
class AttributeDriver : public Object, public IStoreLifecycleObserver {
public:
    void OnStoreSetup() {
        attributeStore->AddLifecycleObserver(this);
        observedStore->AddLifecycleObserver(this);
        TechTreeStore::Instance().OnTechTreeUpdated.Add(
            {this, [this](const Ref<AccessibleTechTree>&) { UpdateSources(); }});
        Setup();
    }

    /// Observations need no undoing: they go with the driver.
    void OnStoreTeardown() final {}

protected:
    explicit AttributeDriver(Store& store) : attributeStore(&AttributeStore::Instance()), observedStore(&store) {}

    /// Has `UpdateSources` run after each change of the store.
    virtual void Setup() = 0;
    virtual void WriteSources() = 0;

    /// Observers of the attributes hear once, and see the new values.
    void UpdateSources() {
        if (!TechTreeStore::TryTables())
            return;
        const TransactionScope batch(*attributeStore);
        WriteSources();
    }

    Handle<AttributeStore> attributeStore;
    Handle<Store> observedStore;
};

} // namespace Pellory
