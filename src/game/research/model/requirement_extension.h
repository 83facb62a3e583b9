#pragma once

#include "game/common/records/reward_type.h"
#include "game/research/records/requirement.h"
#include "observation/observable.h"

namespace Pellory {

// `PrerequisiteService::RemoveObservation` ends an observation that one of the `ObservePrerequisites` functions has
// begun.

class RequirementExtension {
public:
    /// Returns null if the tables lack the category.
    static Ref<RequirementCategory> GetCategory(const Requirement& requirement);
    /// The name and the level, or only the name if the requirement has a single level.
    static std::string GetName(const Requirement& requirement, int level);
    /// Maps each level to its attributes. The lowest level comes first.
    static Dictionary<int, Dictionary<std::string, float>> GetLevelAttributeMap(const Requirement& requirement);
    static HashSet<int> GetRequirementIdsGrantingAttributeGroup(const std::string& groupName,
                                                                const ValueDictionary& context = {});
    /// Observes the prerequisites of all levels.
    static void ObservePrerequisites(const Requirement& requirement, const ObserverCallback<>& callback);
};

class RequirementCategoryExtension {
public:
    /// Returns true if `category` is null.
    static bool PrerequisitesMet(const Ref<RequirementCategory>& category);
    static void ObservePrerequisites(const RequirementCategory& category, const ObserverCallback<>& callback);
};

class RequirementLevelExtension {
public:
    static bool PrerequisitesMet(const RequirementLevel& level);
    static bool PrerequisitesMetAndCanAfford(const RequirementLevel& level);
    static void ObservePrerequisites(const RequirementLevel& level, const ObserverCallback<>& callback);
    /// The costs as a list: first the resources whose cost is not 0, then the items.
    static std::vector<Ref<Reward>> GetCostsAsRewardList(const RequirementLevel& level);
    /// The costs as two dictionaries, under the keys `RESOURCE` and `ITEM`. They map the ids of resources and items to
    /// amounts. Resources whose cost is 0 are included.
    static Dictionary<RewardType, Dictionary<int, int>> GetCostsAsRewardDict(const RequirementLevel& level);
    /// The research time in whole seconds, reduced by the boosts that apply to the player as a whole.
    static int GetComputedResearchTime(const RequirementLevel& level, const Requirement& requirement);
};

class RequirementTypeExtension {
public:
    /// Whether a timer for this type is free. For a type that has no timers, this logs a warning and returns true.
    static bool IsTimerAvailable(RequirementType type);
    /// Observes the prerequisites of all categories and requirements of this type.
    static void ObservePrerequisites(RequirementType type, const ObserverCallback<>& callback);
};

} // namespace Pellory
