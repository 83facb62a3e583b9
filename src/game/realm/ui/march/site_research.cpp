#include "game/realm/ui/march/site_research.h"

#include "foundation/localization/localized_string.h"
#include "game/common/ui/prerequisites/ui_prerequisite_service.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/research/model/requirement_tech_tree_utils.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/research/records/attribute.h"
#include "game/research/records/requirement.h"
#include "game/research/ui/requirement_prerequisites.h"
#include "runtime/text.h"

namespace Pellory {
namespace {

/// Returns the id of the first research that unlocks sites of this level, and the research level at which it does so.
/// `found` is any research that raises the necessary attribute. If no research raises it far enough, returns `found`,
/// so that the player sees at least a related research.
std::pair<int, int> ResearchFor(const RequirementAttributeProcessed& found, int siteLevel) {
    for (const auto& [id, requirement] : RequirementTechTreeUtils::GetRequirementsByType(RequirementType::RESEARCH)) {
        for (const auto& [number, level] : requirement->levels) {
            const float* opened = level->attributes.Find(found.attributeId);
            if (opened && *opened >= static_cast<float>(siteLevel))
                return {id, number};
        }
    }
    return {found.requirementId, found.level};
}

} // namespace

void OpenResearchForSite(const RequirementAttributeProcessed& research, int siteLevel) {
    const Ref<AttributeView> attribute = TechTreeStore::Tables().attributes[research.attributeId];
    const std::string name = attribute && attribute->style ? attribute->style->name : "";
    const std::string reason = IsBlank(name) ? "" : Format(LocalizedString("for additional {0}"), name);
    const auto [id, level] = ResearchFor(research, siteLevel);
    UIPrerequisiteService::DisplayViewForRequirementAsPrerequisite(
        id, level, RequirementPrerequisiteGroupFactory::GROUP, "", reason);
}

} // namespace Pellory
