#pragma once

#include "game/research/model/requirement.h"
#include "game/services/model/reward_type.h"

namespace Pellory {

class RequirementExtension {
public:
    /// With the level, unless the requirement has only one.
    static std::string GetName(const Requirement& requirement, int level);
    /// Each level's attributes, lowest level first.
    static Dictionary<int, Dictionary<std::string, float>> GetLevelAttributeMap(const Requirement& requirement);
};

class RequirementCategoryExtension {
public:
    /// True for a null category.
    static bool PrerequisitesMet(const Ref<RequirementCategory>& category);
};

class RequirementLevelExtension {
public:
    static bool PrerequisitesMet(const RequirementLevel& level);
    /// The resources that it costs any of, then the items.
    static std::vector<Ref<Reward>> GetCostsAsRewardList(const RequirementLevel& level);
    /// Amounts by id under `RESOURCE`, zeros included, and under `ITEM`.
    static Dictionary<RewardType, Dictionary<int, int>> GetCostsAsRewardDict(const RequirementLevel& level);
};

} // namespace Pellory
