#pragma once

#include "game/research/records/requirement.h"

#include <limits>

namespace Pellory {

/// Finds requirements and their categories, in table order. Before there are any tables, there are none.
class RequirementTechTreeUtils {
public:
    /// The time of what cannot be started.
    static constexpr int NEVER = std::numeric_limits<int>::max();

    static Ref<Requirement> GetRequirement(int64_t id);
    /// Of any type. This and the next leave out what has been withdrawn.
    static Dictionary<int, Ref<Requirement>> GetRequirementsByCategory(int category);
    static Dictionary<int, Ref<Requirement>> GetRequirementsByType(RequirementType type);

    /// The first with that number, of `type` or else of any.
    static Ref<RequirementCategory> GetRequirementCategory(int category, std::optional<RequirementType> type = {});
    /// By number.
    static Dictionary<int, Ref<RequirementCategory>> GetRequirementCategoriesByType(RequirementType type);

    /// The quickest of those that could be started now, whatever they cost.
    static std::vector<Ref<Requirement>> GetRecommendedRequirements(RequirementType type, int requirementCount);
    /// The seconds that its next level would take, or `NEVER`.
    static int GetResearchTime(const Requirement& requirement);
};

} // namespace Pellory
