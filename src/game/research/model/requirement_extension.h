#pragma once

#include "game/common/records/reward_type.h"
#include "game/research/records/requirement.h"
#include "observation/observable.h"

namespace Pellory {

// Each `ObservePrerequisites` is undone by `PrerequisiteService::RemoveObservation`.

class RequirementExtension {
public:
    /// Null when the tables have none of its type and number.
    static Ref<RequirementCategory> GetCategory(const Requirement& requirement);
    /// With the level, unless the requirement has only one.
    static std::string GetName(const Requirement& requirement, int level);
    /// Each level's attributes, lowest level first.
    static Dictionary<int, Dictionary<std::string, float>> GetLevelAttributeMap(const Requirement& requirement);
    static HashSet<int> GetRequirementIdsGrantingAttributeGroup(const std::string& groupName,
                                                                const ValueDictionary& context = {});
    /// Those of every level.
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
    /// The resources that it costs any of, then the items.
    static std::vector<Ref<Reward>> GetCostsAsRewardList(const RequirementLevel& level);
    /// Amounts by id under `RESOURCE`, zeros included, and under `ITEM`.
    static Dictionary<RewardType, Dictionary<int, int>> GetCostsAsRewardDict(const RequirementLevel& level);
    /// In whole seconds, after the player's global boosts.
    static int GetComputedResearchTime(const RequirementLevel& level, const Requirement& requirement);
};

class RequirementTypeExtension {
public:
    /// True, with a warning, for a type that has no timers.
    static bool IsTimerAvailable(RequirementType type);
    /// Those of the type's categories and requirements.
    static void ObservePrerequisites(RequirementType type, const ObserverCallback<>& callback);
};

} // namespace Pellory
