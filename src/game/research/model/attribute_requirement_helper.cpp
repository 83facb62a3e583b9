#include "game/research/model/attribute_requirement_helper.h"

#include "foundation/logging/logging.h"
#include "observation/prerequisites/prerequisite_set.h"

namespace Pellory {

bool AttributeRequirementHelper::ShouldIncludeRequirementType(RequirementType type) {
    return type == RequirementType::HIDDEN || type == RequirementType::RESEARCH || type == RequirementType::BUILDING;
}

int AttributeRequirementHelper::GetDepth(int requirementId, int level) {
    if (!depths.Contains({requirementId, level}))
        ProcessDepthsForRequirement(requirementId, level);
    return depths.Get({requirementId, level});
}

// Ignores the levels after `lastLevel`, because their prerequisites can lead back to the requirement from which the
// search began. For example, research B needs level 3 of research A, and level 5 of A needs B. For the depth of B, only
// the levels of A up to 3 matter.
void AttributeRequirementHelper::ProcessDepthsForRequirement(int requirementId, std::optional<int> lastLevel) {
    const Ref<Requirement> requirement = requirements.Get(requirementId);
    if (requirement && requirement->levels.IsEmpty())
        Logging::LogError("AttributeRequirementHelper - FillDepthForRequirement - {0} have no levels", requirementId);
    if (!requirement || !ShouldIncludeRequirementType(requirement->type) ||
        (lastLevel && !requirement->levels.Contains(*lastLevel)))
        return;

    int depth = 0;
    for (const auto& [number, level] : requirement->levels) {
        const std::pair key(requirementId, number);
        // Adds the entry before following the prerequisites, so that the recursion ends if they form a cycle.
        if (depths.TryAdd(key, 0)) {
            const Ref<PrerequisiteSet> set = level ? level->prerequisites : nullptr;
            if (const auto* rule = set ? set->prerequisites.Find(Requirement::PREREQUISITE_GROUP) : nullptr)
                depth = std::max(depth, 1 + (*rule ? ProcessDepthsForPrerequisite(**rule) : 0));
            depths.Set(key, depth);
        }
        depth = std::max(depth, depths.At(key));
        if (number == lastLevel)
            return;
    }
}

int AttributeRequirementHelper::ProcessDepthsForPrerequisite(const BasePrerequisite& rule) {
    int deepest = 0;
    rule.ForEachLeaf([&](const BasicPrerequisite& leaf) {
        if (leaf.HasIdAndOperand())
            deepest = std::max(deepest, GetDepth(*leaf.prerequisiteId, *leaf.operand));
    });
    return deepest;
}

} // namespace Pellory
