#pragma once

#include "game/research/records/requirement.h"

namespace Nuvo {
struct BasePrerequisite;
}

namespace Pellory {

/// Calculates the depth of requirement levels in the research tree. The depth is the length of the longest chain of
/// prerequisites. Create a new helper for each pass over the table. The table must outlive the helper.
class AttributeRequirementHelper {
public:
    explicit AttributeRequirementHelper(const Dictionary<int, Ref<Requirement>>& requirements)
        : requirements(requirements) {}

    static bool ShouldIncludeRequirementType(RequirementType type);

    /// Returns 0 if the table lacks the level, if its type is not included, or if the level closes a cycle.
    int GetDepth(int requirementId, int level);
    /// Calculates the depths of the levels up to `lastLevel`, or of all levels. Logs an error if there are none.
    void ProcessDepthsForRequirement(int requirementId, std::optional<int> lastLevel = {});

private:
    int ProcessDepthsForPrerequisite(const BasePrerequisite& rule);

    const Dictionary<int, Ref<Requirement>>& requirements;
    /// Maps pairs of a requirement id and a level to the depth.
    Dictionary<std::pair<int, int>, int> depths;
};

} // namespace Pellory
