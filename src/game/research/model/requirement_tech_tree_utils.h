#pragma once

#include "game/research/records/requirement.h"

#include <limits>

namespace Pellory {

/// Finds requirements and their categories in the tables, and returns them in table order. Finds nothing before the
/// tables have loaded.
class RequirementTechTreeUtils {
public:
    /// The research time of a requirement that can't be started.
    static constexpr int NEVER = std::numeric_limits<int>::max();

    static Ref<Requirement> GetRequirement(int64_t id);
    /// This and the next function leave out requirements that the server has withdrawn.
    static Dictionary<int, Ref<Requirement>> GetRequirementsByCategory(int category);
    static Dictionary<int, Ref<Requirement>> GetRequirementsByType(RequirementType type);

    /// The first category with that number. If `type` is not set, the category may have any type.
    static Ref<RequirementCategory> GetRequirementCategory(int category, std::optional<RequirementType> type = {});
    /// The keys are category numbers.
    static Dictionary<int, Ref<RequirementCategory>> GetRequirementCategoriesByType(RequirementType type);

    /// The requirements with the shortest research times among those that can be started now. Whether the player can
    /// pay for them is not checked.
    static std::vector<Ref<Requirement>> GetRecommendedRequirements(RequirementType type, int requirementCount);
    /// How many seconds the next level takes, or `NEVER` if it can't be started.
    static int GetResearchTime(const Requirement& requirement);
};

} // namespace Pellory
