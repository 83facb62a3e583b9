#pragma once

#include "game/research/records/requirement.h"

namespace Nuvo {
struct BasePrerequisite;
}

namespace Pellory {

/// Calculates the depth of requirement levels in the research tree. The depth is the length of the longest chain of
/// prerequisites. The results are cached, so create a new helper when the requirements have changed. The dictionary
/// that the constructor receives must outlive the helper.
class AttributeRequirementHelper {
public:
    explicit AttributeRequirementHelper(const Dictionary<int, Ref<Requirement>>& requirements)
        : requirements(requirements) {}

    static bool ShouldIncludeRequirementType(RequirementType type);

    /// Returns the length of the longest chain of prerequisites before this level. Returns 0 if the requirement lacks
    /// the level, or if `ShouldIncludeRequirementType` excludes the requirement.
    int GetDepth(int requirementId, int level);
    /// Stores in `depths` the length of the longest chain of prerequisites before each level of the requirement. Stops
    /// after `lastLevel`, unless it is null.
    void ProcessDepthsForRequirement(int requirementId, std::optional<int> lastLevel = {});

private:
    int DepthOfPrerequisites(const Ref<RequirementLevel>& level);
    int GreatestDepthIn(const BasePrerequisite& requirementRule);

    const Dictionary<int, Ref<Requirement>>& requirements;
    /// Maps each requirement id and level to the length of the longest chain of prerequisites before this level.
    Dictionary<std::pair<int, int>, int> depths;
};

} // namespace Pellory
