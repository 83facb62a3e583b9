#pragma once

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/research/records/attribute.h"
#include "game/research/records/attribute_source.h"
#include "observation/observation_set.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Calculates values from the player's attributes, such as speeds, capacities, times, numbers of slots and unlocks.
///
///     const float slots = AttributeService::Query(PelloryAttributeGroups::RESEARCH_SLOTS, 1);
class AttributeService {
public:
    using ContextFilter = std::function<bool(const std::optional<SharedDictionary>& context)>;

    /// Returns the value of an attribute group for `context`, such as a certain room. This is `baseValue`, changed by
    /// the player's attributes. `sourceFilter` can exclude attributes from certain sources, such as heroes. The
    /// attributes in `injected` count as well.
    static float Query(const std::string& groupName, float baseValue = 0, const DictionaryRef& context = {},
                       const AttributeSourceFilter& sourceFilter = {}, const AttributeSources& injected = {},
                       bool injectUserSplitTestsContext = true);

    /// Returns by how much the result of `Query` changes if the attributes in `injected` are added to the player's own.
    static float QueryDifferenceFromInjection(const std::string& groupName, float baseValue,
                                              const AttributeSources& injected, const DictionaryRef& context = {},
                                              const AttributeSourceFilter& sourceFilter = {});

    /// Returns `to` minus `from` for each key that at least one of them contains. A missing value counts as 0.
    static AttributeValues AttributeDifference(const AttributeValues& from, const AttributeValues& to);
    static AttributeSources UserAttributeDifference(const AttributeSources& from, const AttributeSources& to);

    /// Whether `filterContext` contains all entries of `attributeContext`, with the same types and values. Returns true
    /// if `attributeContext` is null.
    static bool ContextMatch(const std::optional<SharedDictionary>& attributeContext,
                             const DictionaryRef& filterContext);
    /// Whether `rule` applies when a value is looked up for `context`. Both a rule and its attribute can be limited to
    /// a context, such as one room. The limit of `attribute` only counts if `rule` has none.
    static bool ContextMatchRule(const AttributeGroup& rule, const Ref<AttributeView>& attribute,
                                 const DictionaryRef& context);
    /// Whether this attribute can change the value of the attribute group when the value is looked up for `context`.
    static bool ContextMatchAttribute(const std::string& groupName, const std::string& attributeName,
                                      const DictionaryRef& context);

    /// Returns the sum of the player's values for each attribute of the group. If several rules of the group match an
    /// attribute, its values are added once for each rule.
    static AttributeValues GetAttributesForDisplay(const std::string& groupName,
                                                   const ContextFilter& contextFilter = {},
                                                   const AttributeSourceFilter& sourceFilter = {});
    /// Returns the attributes that can change the value of this attribute group. Leaves out attributes that are missing
    /// in the tables.
    static HashSet<Ref<AttributeView>> GetAttributesPartOfAttributeGroup(const std::string& groupName);
    static HashSet<std::string> GetAttributeNamesPartOfAttributeGroup(const std::string& groupName);

    static bool IsPvpRallyUnlocked();
    static bool IsPveRallyUnlocked();

    /// Calls `onChange` with the group's name whenever the player's attributes may have changed the value of the group.
    static void Observe(const std::string& groupName, const ObserverCallback<std::string>& onChange);
    static void RemoveObservation(const std::string& groupName, const ObserverCallback<std::string>& onChange);
    /// Returns a source for an `ObservationSet`. It notifies observers whenever the player's attributes may have
    /// changed the value of the group: `CallNowAndOnChange(&Hud::Refill, AttributeService::ValueOf(group))`.
    static ObservationSource ValueOf(const std::string& groupName);
};

} // namespace Pellory
