/*
 * Answers conditions on requirement levels and supplies what the UI shows for them. The helpers at
 * the top turn a leaf into its requirement, its type and the player's level, and the factory's
 * methods build on these. A leaf without an id or operand gives an empty name, the value 0 and no
 * view parameters.
 */
#include "game/research/ui/requirement_prerequisites.h"

#include "game/common/pellory_view_constants.h"
#include "game/home/model/city_service.h"
#include "game/home/records/building.h"
#include "game/research/model/requirement_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/ui/ui_requirement_service.h"
#include "game/research/ui/unmet_research_populator.h"

namespace Pellory {
namespace {

// Gives 0 if the player has no record of the requirement, so callers needn't tell "no record" from
// "level 0".
int CurrentLevelOf(int requirementId) {
    const Ref<UserRequirement> userRequirement = RequirementStore::Instance().userRequirements.Get(requirementId);
    return userRequirement ? userRequirement->level : 0;
}

// The result is null if the leaf lacks its id or operand, and also if no requirement is found for
// the id.
Ref<Requirement> RequirementOf(const BasicPrerequisite& leaf) {
    return leaf.HasIdAndOperand() ? RequirementTechTreeUtils::GetRequirement(*leaf.prerequisiteId) : nullptr;
}

// `NONE` stands for both cases in which `RequirementOf` gives null, so callers can test the type
// without a null check.
RequirementType TypeOf(const BasicPrerequisite& leaf) {
    const Ref<Requirement> requirement = RequirementOf(leaf);
    return requirement ? requirement->type : RequirementType::NONE;
}

} // namespace

std::string RequirementPrerequisiteGroupFactory::GetPrerequisiteName(const BasicPrerequisite& leaf) const {
    if (!leaf.HasIdAndOperand())
        return {};
    const Ref<Requirement> requirement = RequirementOf(leaf);
    return requirement ? Format("Lv {0} {1}", leaf.operand, requirement->name) : "Unknown Requirement";
}

int64_t RequirementPrerequisiteGroupFactory::GetPrerequisiteValue(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? CurrentLevelOf(*leaf.prerequisiteId) : 0;
}

std::string RequirementPrerequisiteGroupFactory::GetPrerequisiteGroupName(const BasicPrerequisite& leaf) const {
    switch (TypeOf(leaf)) {
    case RequirementType::BUILDING: return "building";
    case RequirementType::RESEARCH: return "research";
    default: return {};
    }
}

std::string RequirementPrerequisiteGroupFactory::GetPrerequisiteAssetName(const BasicPrerequisite& leaf) const {
    if (TypeOf(leaf) != RequirementType::BUILDING)
        return {};
    // The type is `BUILDING` only if the leaf has an id and an operand, so both can be
    // dereferenced here. The operand is the level: for 3, the stats stored under 3 supply the
    // asset name.
    const Ref<Building> building = CityService::GetBuildingForRequirementId(*leaf.prerequisiteId);
    const Ref<BuildingStats> stats = building ? building->stats.Get(*leaf.operand) : nullptr;
    return stats ? stats->assetName : "";
}

PrerequisiteEvalResult RequirementPrerequisiteGroupFactory::EvalPrerequisite(const BasePrerequisite& rule) const {
    return rule.EvalById(&CurrentLevelOf);
}

std::optional<ListRef>
RequirementPrerequisiteGroupFactory::GetPrerequisiteNotMetActionParams(const BasicPrerequisite& leaf) const {
    return leaf.HasIdAndOperand() ? UIRequirementService::GetViewParamsForRequirement(*leaf.prerequisiteId)
                                  : std::nullopt;
}

std::optional<ListRef>
RequirementPrerequisiteGroupFactory::GetPrerequisiteNotMetErrorParams(const BasicPrerequisite& leaf) const {
    if (TypeOf(leaf) != RequirementType::RESEARCH)
        return std::nullopt;
    // A leaf of the type `RESEARCH` has an id and an operand, so the popup gets both the
    // requirement and the level that is asked for.
    return ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewResearchNotMetPopup,
                                                UnmetResearchPopulator::BuildArgs(*leaf.prerequisiteId, *leaf.operand));
}

} // namespace Pellory
