#pragma once

#include "game/common/attributes/attribute_store.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {

/// Calculates the player's attributes from the state of one store, and writes them to `AttributeStore`. The constructor
/// of the observed store must run `AddStoreObserver<Driver>(*this)`.
///
/// The values are grouped by their sources, such as a hero or the furniture of a room. After a change, the driver adds
/// up all values of the affected sources again, usually with `MergeAttributes`, and then writes these sources.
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

    /// Does nothing, since the observations end when the driver is destroyed.
    void OnStoreTeardown() final {}

protected:
    explicit AttributeDriver(Store& store) : attributeStore(&AttributeStore::Instance()), observedStore(&store) {}

    /// Override this to observe `observedStore`. After each change there, the attributes of the affected sources, such
    /// as a hero, must be written to `attributeStore` again.
    virtual void Setup() = 0;
    virtual void WriteSources() = 0;

    /// Writes all sources in one transaction, so that observers of the attributes are notified only once. Does nothing
    /// before the tables exist.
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
