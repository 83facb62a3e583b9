#pragma once

#include "game/research/records/requirement.h"

#include <limits>

namespace Pellory {

/// Finds requirements and their categories in the tables. Finds nothing before the tables have loaded.
class RequirementTechTreeUtils {
public:
    /// `GetResearchTime` returns this for a requirement that can't be started.
    static constexpr int CANNOT_START = std::numeric_limits<int>::max();

    static Ref<Requirement> GetRequirement(int64_t id);
    /// This and the next function return the requirements in table order, without those that the server has withdrawn.
    static Dictionary<int, Ref<Requirement>> GetRequirementsByCategory(int category);
    static Dictionary<int, Ref<Requirement>> GetRequirementsByType(RequirementType type);

    /// Returns the first category with this number. If `type` is not set, the category may have any type.
    static Ref<RequirementCategory> GetRequirementCategory(int category, std::optional<RequirementType> type = {});
    /// The keys are category numbers.
    static Dictionary<int, Ref<RequirementCategory>> GetRequirementCategoriesByType(RequirementType type);

    /// Returns up to `requirementCount` requirements that can be started now. Those with the shortest research time
    /// come first. Doesn't check whether the player can pay for them.
    static std::vector<Ref<Requirement>> GetRecommendedRequirements(RequirementType type, int requirementCount);
    /// How many seconds the next level takes, or `CANNOT_START` if it can't be started. Doesn't check whether the
    /// player can pay for it.
    static int GetResearchTime(const Requirement& requirement);
};

} // namespace Pellory
