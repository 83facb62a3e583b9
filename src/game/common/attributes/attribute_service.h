#pragma once

#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/research/records/attribute.h"
#include "game/research/records/attribute_source.h"
#include "observation/observation_set.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// Turns the player's attributes into numbers: speeds, capacities, times, slots and unlocks.
///
///     const float slots = AttributeService::Query(PelloryAttributeGroups::RESEARCH_SLOTS, 1);
class AttributeService {
public:
    using ContextFilter = std::function<bool(const std::optional<ValueDictionary>& context)>;

    /// `baseValue` after the group's rules that fit `context`, to which the player's split tests are
    /// added. The injected sources count on top of the store's, and are not filtered.
    static float Query(const std::string& groupName, float baseValue = 0, const ValueDictionary& context = {},
                       const AttributeSourceFilter& sourceFilter = {}, const AttributeSources& injected = {},
                       bool injectUserSplitTestsContext = true);

    /// What the injected sources would add.
    static float QueryDifferenceFromInjection(const std::string& groupName, float baseValue,
                                              const AttributeSources& injected, const ValueDictionary& context = {},
                                              const AttributeSourceFilter& sourceFilter = {});

    /// `to` minus `from`, over the keys of both.
    static AttributeValues AttributeDifference(const AttributeValues& from, const AttributeValues& to);
    static AttributeSources UserAttributeDifference(const AttributeSources& from, const AttributeSources& to);

    /// Whether `filterContext` holds every entry of `attributeContext`, in type and value.
    static bool ContextMatch(const std::optional<ValueDictionary>& attributeContext,
                             const ValueDictionary& filterContext);
    /// By the rule's own context, or else by its attribute's.
    static bool ContextMatchRule(const AttributeGroup& rule, const Ref<AttributeView>& attribute,
                                 const ValueDictionary& context);
    /// Whether any active rule of the attribute in the group fits.
    static bool ContextMatchAttribute(const std::string& groupName, const std::string& attributeName,
                                      const ValueDictionary& context);

    /// The sum of each of the group's attributes over the store's sources, once for each rule that counts.
    static AttributeValues GetAttributesForDisplay(const std::string& groupName,
                                                   const ContextFilter& contextFilter = {},
                                                   const AttributeSourceFilter& sourceFilter = {});
    /// Those that are defined and have an active rule.
    static HashSet<Ref<AttributeView>> GetAttributesPartOfAttributeGroup(const std::string& groupName);
    static HashSet<std::string> GetAttributeNamesPartOfAttributeGroup(const std::string& groupName);

    static bool IsPvpRallyUnlocked();
    static bool IsPveRallyUnlocked();

    /// `onChange` is given the group's name whenever its value may have changed.
    static void Observe(const std::string& groupName, const ObserverCallback<std::string>& onChange);
    static void RemoveObservation(const std::string& groupName, const ObserverCallback<std::string>& onChange);
    /// The same for an `ObservationSet`: `KeepFilled(&Hud::Refill, AttributeService::ValueOf(group))`.
    static ObservationSource ValueOf(const std::string& groupName);
};

} // namespace Pellory
