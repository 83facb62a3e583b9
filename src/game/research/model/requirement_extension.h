#pragma once

#include "game/common/records/reward_type.h"
#include "game/research/records/requirement.h"
#include "observation/observable.h"

namespace Pellory {

// The `ObservePrerequisites` functions begin an observation. `PrerequisiteService::RemoveObservation` ends it.

class RequirementExtension {
public:
    /// Returns the requirement's category. Null if the tables lack it.
    static Ref<RequirementCategory> GetCategory(const Requirement& requirement);
    /// Returns the name and the level, or only the name if the requirement has a single level.
    static std::string GetName(const Requirement& requirement, int level);
    /// Maps each level to its attributes. The lowest level comes first.
    static Dictionary<int, Dictionary<std::string, float>> GetLevelAttributeMap(const Requirement& requirement);
    static HashSet<int> GetRequirementIdsGrantingAttributeGroup(const std::string& groupName,
                                                                const DictionaryRef& context = {});
    /// Observes the prerequisites of all levels.
    static void ObservePrerequisites(const Requirement& requirement, const ObserverCallback<>& callback);
};

class RequirementCategoryExtension {
public:
    /// Whether the category's prerequisites are met. Returns true if `category` is null.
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
    /// The research time in whole seconds, reduced by the player's attributes. Attributes that affect only one hero or
    /// one room don't count.
    static int GetComputedResearchTime(const RequirementLevel& level, const Requirement& requirement);
};

class RequirementTypeExtension {
public:
    /// Whether a new timer for this type is available. For `RESEARCH`, this is false while any research is running,
    /// even if there is another free slot for research. For a type without timers, logs a warning and returns true.
    static bool IsTimerAvailable(RequirementType type);
    /// Observes the prerequisites of all requirements of this type, and those of this type's categories.
    static void ObservePrerequisites(RequirementType type, const ObserverCallback<>& callback);
};

} // namespace Pellory
