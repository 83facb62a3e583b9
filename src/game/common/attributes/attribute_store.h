#pragma once

#include "app/stores/base_store.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

/// The player's attribute values, grouped by their sources. The `AttributeDriver` classes calculate them, since the
/// server doesn't send them. Use `AttributeService` to query them.
///
/// Code that makes several changes should open a `TransactionScope` on the store. Observers are then notified only
/// once, when the scope ends.
class AttributeStore : public BaseStore<AttributeStore>, public ITransactional {
public:
    AttributeStore();

    const AttributeSources& UserAttributes() const { return userAttributes; }

    /// Replaces all values of a source. Observers are notified of the attribute groups whose values may have changed.
    void WriteAttributesToStore(const AttributeValues& values, AttributeSourceKey source);

    /// Adds `values` to `target`, and notifies observers of the attribute groups that use these attributes. For an
    /// attribute that unlocks something, `target` keeps the larger value instead of the sum.
    void MergeAttributes(const AttributeValues& values, AttributeValues& target);

    /// Notifies observers with the names of the attribute groups whose values may have changed.
    IObservable<HashSet<std::string>>& OnAttributeGroupsChanged() { return onAttributeGroupsChanged; }
    /// Observes `OnAttributeGroupsChanged`. Pass this function as a source, for example to `CallNowAndOnChange`.
    static Callback<> AttributeGroups(const ObserverCallback<>& callback);

    bool BeginTransaction() override { return !std::exchange(isBatching, true); }
    void CommitTransaction(bool fake = false) override;

private:
    void AddAffectedGroups(const std::string& attributeName);

    AttributeSources userAttributes;
    HashSet<std::string> affectedAttributeGroups;
    SimpleObservable<HashSet<std::string>> onAttributeGroupsChanged;
    bool isBatching = false;
};

} // namespace Pellory
