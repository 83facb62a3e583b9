#pragma once

#include "game/common/records/reward_type.h"
#include "game/research/records/requirement.h"
#include "observation/observable.h"

namespace Pellory {

// Each `ObservePrerequisites` is undone by `PrerequisiteService::RemoveObservation`.

class RequirementExtension {
public:
    /// Returns null if the tables lack the category.
    static Ref<RequirementCategory> GetCategory(const Requirement& requirement);
    /// The name and the level, or only the name if the requirement has a single level.
    static std::string GetName(const Requirement& requirement, int level);
    /// Each level's attributes, lowest level first.
    static Dictionary<int, Dictionary<std::string, float>> GetLevelAttributeMap(const Requirement& requirement);
    static HashSet<int> GetRequirementIdsGrantingAttributeGroup(const std::string& groupName,
                                                                const ValueDictionary& context = {});
    /// Observes the prerequisites of all levels.
    static void ObservePrerequisites(const Requirement& requirement, const ObserverCallback<>& callback);
};

class RequirementCategoryExtension {
public:
    /// True for a null category.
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
    /// The costs as amounts by id, under `RESOURCE` and `ITEM`. Resources whose cost is 0 are included.
    static Dictionary<RewardType, Dictionary<int, int>> GetCostsAsRewardDict(const RequirementLevel& level);
    /// In whole seconds, after the player's global boosts.
    static int GetComputedResearchTime(const RequirementLevel& level, const Requirement& requirement);
};

class RequirementTypeExtension {
public:
    /// True, with a warning, for a type that has no timers.
    static bool IsTimerAvailable(RequirementType type);
    /// Observes the prerequisites of the type's categories and requirements.
    static void ObservePrerequisites(RequirementType type, const ObserverCallback<>& callback);
};

} // namespace Pellory
