/*
 * Calculates the values of attribute groups from the rules in the tables and the player's
 * attributes, and tells observers when a value may have changed. `Query` clears a shared
 * calculator, feeds it the values for each active rule that matches the context, and then applies
 * them to the base value. Observers are kept by group name, and two functions that observe the
 * stores pass changes of attributes or rules on to them. These two are removed from the stores
 * together with the last observed group.
 */
#include "game/common/attributes/attribute_service.h"

#include "foundation/collections/dictionary_extension.h"
#include "game/common/attributes/attribute_calculator.h"
#include "game/common/attributes/attribute_context_utils.h"
#include "game/common/attributes/attribute_store.h"
#include "game/common/attributes/attribute_tech_tree_utils.h"
#include "game/core/tables/tech_tree_store.h"

namespace Pellory {
namespace {

// Shared by all calls of `Query`. Nothing that runs between `Clear` and `Compute`, such as a
// source filter, may call `Query` itself, because that would discard the values collected so far.
// For the same reason, two threads must not query at the same time.
AttributeCalculator calculator;
// Contains only groups that have observers. `RemoveObservation` relies on this to tell when the
// stores need no longer be observed.
Dictionary<std::string, Ref<SimpleObservable<std::string>>> observablesByGroup;

void NotifyObserver(const std::string& groupName) {
    // The local reference keeps the observable alive if an observer removes the group's last
    // observation while it is being notified.
    if (const auto observable = observablesByGroup.Get(groupName))
        observable->NotifyObserversSafe(groupName);
}

void OnAttributeGroupsChanged(const HashSet<std::string>& groupNames) {
    for (const std::string& groupName : groupNames)
        NotifyObserver(groupName);
}

// New rules can change the value of a group even if the player's attributes stay the same.
void OnAttributeGroupSetsUpdated(const TechTreeStore::AttributeGroupSets& groups) {
    for (const auto& [groupName, rules] : groups)
        NotifyObserver(groupName);
}

// Calls `visit` once for each source that has the attribute. If a hero and a room both provide it,
// there are two calls. Without a filter, all sources count.
template <class Visitor>
void ForEachValue(const AttributeSources& sources, const AttributeSourceFilter& sourceFilter,
                  const std::string& attributeName, Visitor visit) {
    for (const auto& [source, values] : sources) {
        const float* value = values.Find(attributeName);
        if (value && (!sourceFilter || sourceFilter(source.type, source.id)))
            visit(*value);
    }
}

bool IsSameInTypeAndValue(const Value& a, const Value& b) {
    // Integers of different kinds count as the same type, so a 64-bit id matches an equal 32-bit
    // one. An integer never matches a floating-point number, and null matches nothing, not even
    // null.
    const bool isSameType = a.Kind() == b.Kind() || (a.IsInteger() && b.IsInteger());
    return isSameType && !a.IsNull() && a == b;
}

bool IsRallyUnlocked(const char* targetType) {
    // The base value of 0 keeps the rally locked until an attribute raises the result above it.
    return AttributeService::Query(PelloryAttributeGroups::RALLY_UNLOCK, /*baseValue=*/0,
                                   {{"rally_target_type", targetType}}) > 0;
}

} // namespace

float AttributeService::Query(const std::string& groupName, float baseValue, const DictionaryRef& context,
                              const AttributeSourceFilter& sourceFilter, const AttributeSources& injected,
                              bool injectUserSplitTestsContext) {
    if (AttributeTechTreeUtils::GetRules(groupName).IsEmpty())
        return baseValue;
    if (injectUserSplitTestsContext)
        AttributeContextUtils::AddUserSplitTestsContext(context); // This also adds to the caller's dictionary.

    calculator.Clear();
    AttributeTechTreeUtils::ForEachActiveRule(groupName, [&](auto& attributeName, auto& attribute, auto& rule) {
        if (!ContextMatchRule(rule, attribute, context))
            return;
        const auto addToCalculator = [&](float value) { calculator.AddAttribute(value, rule); };
        ForEachValue(AttributeStore::Instance().UserAttributes(), sourceFilter, attributeName, addToCalculator);
        // The caller has chosen the injected attributes, so they need no filter.
        ForEachValue(injected, /*sourceFilter=*/{}, attributeName, addToCalculator);
    });
    // With a base value of 100, an addition of 20 and a bonus of 5000, all in group 0, this gives
    // (100 + 20) * (1 + 5000 / 10000) = 180. A boost of 5000 alone gives 100 / 1.5, about 66.7.
    return calculator.Compute(baseValue);
}

float AttributeService::QueryDifferenceFromInjection(const std::string& groupName, float baseValue,
                                                     const AttributeSources& injected, const DictionaryRef& context,
                                                     const AttributeSourceFilter& sourceFilter) {
    // Two full queries are needed, because injected values interact with the player's own. With a
    // base value of 100 and an own bonus of 5000, an injected addition of 20 changes the result
    // from 150 to 180, so the difference is 30.
    const float valueWithoutInjected = Query(groupName, baseValue, context, sourceFilter);
    return Query(groupName, baseValue, context, sourceFilter, injected) - valueWithoutInjected;
}

AttributeValues AttributeService::AttributeDifference(const AttributeValues& from, const AttributeValues& to) {
    return DictionaryExtension::FullJoin(from, to, [](float before, float after) { return after - before; });
}

AttributeSources AttributeService::UserAttributeDifference(const AttributeSources& from, const AttributeSources& to) {
    // The outer join pairs the sources, and `AttributeDifference` then pairs the attributes within
    // them. A source that exists only in `from` ends up with its values negated.
    return DictionaryExtension::FullJoin(from, to, &AttributeDifference);
}

bool AttributeService::ContextMatch(const std::optional<SharedDictionary>& attributeContext,
                                    const DictionaryRef& filterContext) {
    // Further entries in `filterContext` don't matter. An `attributeContext` without entries
    // matches every context, like null.
    return !attributeContext || std::ranges::all_of(*attributeContext, [&](const auto& entry) {
        return IsSameInTypeAndValue(entry.value, filterContext.Get(entry.key));
    });
}

bool AttributeService::ContextMatchRule(const AttributeGroup& rule, const Ref<AttributeView>& attribute,
                                        const DictionaryRef& context) {
    // The context of the rule replaces that of the attribute. A rule for one room applies there
    // even if the attribute names another room.
    if (rule.context)
        return ContextMatch(rule.context, context);
    return attribute && ContextMatch(attribute->context, context);
}

bool AttributeService::ContextMatchAttribute(const std::string& groupName, const std::string& attributeName,
                                             const DictionaryRef& context) {
    const Ref<AttributeView> attribute = AttributeTechTreeUtils::GetAttribute(attributeName);
    const auto* rules = AttributeTechTreeUtils::GetRules(groupName).Find(attributeName);
    // The rules come from a table. Rules that aren't active don't apply.
    return rules && std::ranges::any_of(*rules, [&](const auto& rule) {
               return IsActiveRow(rule) && ContextMatchRule(*rule, attribute, context);
           });
}

AttributeValues AttributeService::GetAttributesForDisplay(const std::string& groupName,
                                                          const ContextFilter& contextFilter,
                                                          const AttributeSourceFilter& sourceFilter) {
    AttributeValues sums;
    AttributeTechTreeUtils::ForEachActiveRule(groupName, [&](auto& attributeName, auto& attribute, auto& rule) {
        // By refusing null, a filter can leave out all rules without a context of their own. If it accepts null, it
        // also gets the context of the attribute, in which such a rule applies.
        if (contextFilter && !contextFilter(rule.context))
            return;
        if (contextFilter && !rule.context && !contextFilter(attribute->context))
            return;
        // If several rules match an attribute, its values are added once for each rule.
        ForEachValue(AttributeStore::Instance().UserAttributes(), sourceFilter, attributeName,
                     [&](float value) { sums[attributeName] += value; });
    });
    return sums;
}

HashSet<Ref<AttributeView>> AttributeService::GetAttributesPartOfAttributeGroup(const std::string& groupName) {
    // A set is needed because an attribute with several active rules is visited once for each of
    // them.
    HashSet<Ref<AttributeView>> attributes;
    AttributeTechTreeUtils::ForEachActiveRule(groupName,
                                              [&](auto&, auto& attribute, auto&) { attributes.Add(attribute); });
    return attributes;
}

HashSet<std::string> AttributeService::GetAttributeNamesPartOfAttributeGroup(const std::string& groupName) {
    HashSet<std::string> names;
    for (const Ref<AttributeView>& attribute : GetAttributesPartOfAttributeGroup(groupName))
        names.Add(attribute->name);
    return names;
}

bool AttributeService::IsPvpRallyUnlocked() {
    return IsRallyUnlocked("pvp");
}

bool AttributeService::IsPveRallyUnlocked() {
    return IsRallyUnlocked("pve");
}

void AttributeService::Observe(const std::string& groupName, const ObserverCallback<std::string>& onChange) {
    // Observes the stores again in each call, because a restart replaces them. Adding the same observer twice has no
    // effect. The observers are functions in this file, which have the same names as the stores' observables.
    AttributeStore::Instance().OnAttributeGroupsChanged().Observe(&OnAttributeGroupsChanged);
    TechTreeStore::Instance().OnAttributeGroupSetsUpdated.Observe(&OnAttributeGroupSetsUpdated);

    // For a new group, this adds a null entry. The variable must be a reference, so that the
    // observable created below ends up in the dictionary.
    Ref<SimpleObservable<std::string>>& observable = observablesByGroup[groupName];
    if (!observable)
        observable = New<SimpleObservable<std::string>>();
    observable->Observe(onChange);
}

void AttributeService::RemoveObservation(const std::string& groupName, const ObserverCallback<std::string>& onChange) {
    if (const auto observable = observablesByGroup.Get(groupName)) {
        observable->RemoveObservation(onChange);
        if (observable->Count() == 0)
            observablesByGroup.Remove(groupName);
    }
    // Other groups still depend on the observers of the stores.
    if (!observablesByGroup.IsEmpty())
        return;
    // A store may no longer exist at this point, and then there is nothing to remove from it.
    if (AttributeStore* store = AttributeStore::TryInstance())
        store->OnAttributeGroupsChanged().RemoveObservation(&OnAttributeGroupsChanged);
    if (TechTreeStore* store = TechTreeStore::TryInstance())
        store->OnAttributeGroupSetsUpdated.RemoveObservation(&OnAttributeGroupSetsUpdated);
}

ObservationSource AttributeService::ValueOf(const std::string& groupName) {
    return [groupName](const ObserverCallback<>& callback) -> Callback<> {
        // Wraps the callback once and uses the same wrapper for adding and removing, since
        // `RemoveObservation` has to recognize the observer. The lambdas copy the group's name,
        // because they can outlive the argument of `ValueOf`.
        const auto onChange = IgnoringArguments<std::string>(callback);
        Observe(groupName, onChange);
        return [groupName, onChange] { RemoveObservation(groupName, onChange); };
    };
}

} // namespace Pellory
