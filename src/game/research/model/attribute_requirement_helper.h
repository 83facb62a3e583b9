#pragma once

#include "game/research/records/requirement.h"

namespace Nuvo {
struct BasePrerequisite;
}

namespace Pellory {

/// Works out how deep each level lies in the research tree: the longest chain of research that it
/// needs. One serves one pass over one table, which must outlive it.
class AttributeRequirementHelper {
public:
    explicit AttributeRequirementHelper(const Dictionary<int, Ref<Requirement>>& requirements)
        : requirements(requirements) {}

    static bool ShouldIncludeRequirementType(RequirementType type);

    /// 0 for what the table lacks or the tree leaves out, and for the level that closes a cycle.
    int GetDepth(int requirementId, int level);
    /// Logs one that has no levels.
    void ProcessDepthsForRequirement(int requirementId, std::optional<int> lastLevel = {});

private:
    int ProcessDepthsForPrerequisite(const BasePrerequisite& rule);

    const Dictionary<int, Ref<Requirement>>& requirements;
    /// By requirement id and level.
    Dictionary<std::pair<int, int>, int> depths;
};

} // namespace Pellory
