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

// The depth of a level is the length of the longest chain of prerequisites before it. Ignores the levels after
// `lastLevel`, because their prerequisites can lead back to the requirement from which the search began. For example,
// research B needs level 3 of research A, and level 5 of A needs B. For the depth of B, only the levels of A up to 3
// matter.
void AttributeRequirementHelper::ProcessDepthsForRequirement(int requirementId, std::optional<int> lastLevel) {
    const Ref<Requirement> requirement = requirements.Get(requirementId);
    if (requirement && requirement->levels.IsEmpty())
        Logging::LogError("AttributeRequirementHelper - FillDepthForRequirement - {0} have no levels", requirementId);
    if (!requirement || !ShouldIncludeRequirementType(requirement->type))
        return;
    const bool lacksLastLevel = lastLevel && !requirement->levels.Contains(*lastLevel);
    if (lacksLastLevel)
        return;

    int depth = 0;
    for (const auto& [number, level] : requirement->levels) {
        const std::pair key(requirementId, number);
        // `DepthOfPrerequisites` can call this function again. The entry must exist before that, so that the recursion
        // ends if the prerequisites form a cycle.
        const bool isNewEntry = depths.TryAdd(key, 0);
        // A level is at least as deep as the levels before it.
        depth = std::max(depth, isNewEntry ? DepthOfPrerequisites(level) : depths.At(key));
        if (isNewEntry)
            depths.Set(key, depth);
        if (number == lastLevel)
            return;
    }
}

int AttributeRequirementHelper::DepthOfPrerequisites(const Ref<RequirementLevel>& level) {
    const Ref<PrerequisiteSet> set = level ? level->prerequisites : nullptr;
    if (!set || !set->prerequisites.Contains(Requirement::PREREQUISITE_GROUP))
        return 0;
    const Ref<BasePrerequisite> rule = set->prerequisites.At(Requirement::PREREQUISITE_GROUP);
    return 1 + (rule ? GreatestDepthIn(*rule) : 0);
}

/// Returns the greatest depth of the levels that `requirementRule` names. All of its conditions are about requirements.
int AttributeRequirementHelper::GreatestDepthIn(const BasePrerequisite& requirementRule) {
    int deepest = 0;
    requirementRule.ForEachLeaf([&](const BasicPrerequisite& leaf) {
        if (!leaf.HasIdAndOperand())
            return;
        const int requirementId = *leaf.prerequisiteId;
        const int requiredLevel = *leaf.operand;
        deepest = std::max(deepest, GetDepth(requirementId, requiredLevel));
    });
    return deepest;
}

} // namespace Pellory
