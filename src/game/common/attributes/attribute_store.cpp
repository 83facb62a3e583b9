/*
 * Holds attribute values per source and tells observers which attribute groups a change may have
 * touched. A write collects the groups of the old and the new attribute names in one shared set,
 * and committing the transaction sends that set as a single notification. The groups come from the
 * rules in the tech tree, so an attribute that no rule uses changes silently.
 */
#include "game/common/attributes/attribute_store.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/attribute_group_prerequisites.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/research/records/attribute.h"
#include "observation/observation_set.h"
#include "observation/prerequisites/prerequisite_service.h"

namespace Pellory {

AttributeStore::AttributeStore() {
    AddStoreObserver<AttributeGroupPrerequisiteDriver>(*this);
    PrerequisiteService::RegisterPrerequisiteGroupFactory(UserAttributeGroupsPrerequisiteGroupFactory::GROUP,
                                                          New<UserAttributeGroupsPrerequisiteGroupFactory>());
}

Callback<> AttributeStore::AttributeGroups(const ObserverCallback<>& callback) {
    auto& groups = Instance().OnAttributeGroupsChanged();
    // The wrapper is kept in a variable because the returned callback must remove the same
    // observer that was added here.
    const auto onChange = IgnoringArguments<HashSet<std::string>>(callback);
    groups.Observe(onChange);
    // The returned callback ends the observation.
    return {&Instance(), [&groups, onChange] { groups.RemoveObservation(onChange); }};
}

void AttributeStore::WriteAttributesToStore(const AttributeValues& values, AttributeSourceKey source) {
    // Without this check, an empty write would create an entry for an unknown source. For a known
    // source, an empty write goes on and clears the old values.
    if (values.IsEmpty() && !userAttributes.Contains(source))
        return;
    const TransactionScope batch(*this);
    AttributeValues& storedValues = userAttributes[source];
    // The observers must also be notified of the groups that use the old values. `MergeAttributes` adds those that use
    // the new ones.
    for (const auto& [name, value] : storedValues)
        AddAffectedGroups(name);
    // `values` must not be this stored entry itself, since it would be emptied here before the
    // merge reads it.
    storedValues.Clear();
    MergeAttributes(values, storedValues);
}

void AttributeStore::MergeAttributes(const AttributeValues& values, AttributeValues& target) {
    const TransactionScope batch(*this);
    for (const auto& [name, value] : values) {
        const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(name);
        // While the tables don't exist, this applies to every name, so nothing is merged.
        if (!attribute) {
            Logging::LogError("Attribute {0} cannot be found in tech tree.", name);
            continue;
        }
        float& total = target[name];
        // If 5 is stored and 3 is added, an unlocking attribute stays at 5, and another one
        // becomes 8.
        total = attribute->isUnlock ? std::max(total, value) : total + value;
        AddAffectedGroups(name);
    }
}

void AttributeStore::CommitTransaction(bool fake) {
    // Must be reset before the observers run, so that a write by an observer opens a transaction
    // of its own.
    isBatching = false;
    // The set is emptied before the observers run, because they may write to the store.
    const HashSet<std::string> groups = std::exchange(affectedAttributeGroups, {});
    // A fake commit discards the collected groups, but the values that were written stay.
    if (!fake && !groups.IsEmpty())
        onAttributeGroupsChanged.NotifyObserversSafe(groups);
}

void AttributeStore::AddAffectedGroups(const std::string& attributeName) {
    if (const auto* groups = AttributeTechTreeUtils::AttributeGroupNamesByAttributeName().Find(attributeName))
        affectedAttributeGroups.AddAll(*groups);
}

} // namespace Pellory
