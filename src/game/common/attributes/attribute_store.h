#pragma once

#include "app/stores/base_store.h"
#include "game/research/records/attribute_source.h"

namespace Pellory {

/// The player's attribute values, by source. No answer writes it: each feature's `AttributeDriver`
/// does, and `AttributeService` turns the values into numbers.
///
/// Inside a `TransactionScope` on the store, all merges and writes are reported together at its end.
class AttributeStore : public BaseStore<AttributeStore>, public ITransactional {
public:
    AttributeStore();

    const AttributeSources& UserAttributes() const { return userAttributes; }

    /// Replaces a source's values, and reports the groups of those that it had or now has.
    void WriteAttributesToStore(const AttributeValues& values, AttributeSourceKey source);

    /// Adds `values` to `target`, or for an unlock keeps the greater, and reports their groups.
    /// An attribute that the tables lack is logged and dropped.
    void MergeAttributes(const AttributeValues& values, AttributeValues& target);

    /// Tells the names of the attribute groups whose value may have changed.
    IObservable<HashSet<std::string>>& OnAttributeGroupsChanged() { return onAttributeGroupsChanged; }
    /// The same as a source for `KeepFilled` and `ObservationSet`.
    static Callback<> AttributeGroups(const ObserverCallback<>& callback);

    bool BeginTransaction() override { return !std::exchange(isBatching, true); }
    void CommitTransaction(bool fake = false) override;

private:
    void AffectGroupsOf(const std::string& attributeName);

    AttributeSources userAttributes;
    HashSet<std::string> affectedAttributeGroups;
    SimpleObservable<HashSet<std::string>> onAttributeGroupsChanged;
    bool isBatching = false;
};

} // namespace Pellory
