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

/// The first that is enough, since a research is found by its last.
int LevelFor(const RequirementAttributeProcessed& research, int siteLevel) {
    if (const Ref<Requirement> requirement = RequirementTechTreeUtils::GetRequirement(research.requirementId)) {
        for (const auto& [number, level] : requirement->levels) {
            if (level->attributes.Get(research.attributeId) >= static_cast<float>(siteLevel))
                return number;
        }
    }
    return research.level;
}

} // namespace

void OpenResearchForSite(const RequirementAttributeProcessed& research, int siteLevel) {
    const Ref<AttributeView> attribute = TechTreeStore::Tables().attributes[research.attributeId];
    const std::string name = attribute && attribute->style ? attribute->style->name : "";
    const std::string reason = IsBlank(name) ? "" : Format(LocalizedString("for additional {0}"), name);
    UIPrerequisiteService::DisplayViewForRequirementAsPrerequisite(
        research.requirementId, LevelFor(research, siteLevel), RequirementPrerequisiteGroupFactory::GROUP, "", reason);
}

} // namespace Pellory
