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
/// `relatedResearch` is any research that raises the necessary attribute. It is returned if no research raises the
/// attribute far enough, so that the player sees at least something useful.
std::pair<int, int> FindResearchThatUnlocks(int siteLevel, const RequirementAttributeProcessed& relatedResearch) {
    for (const auto& [id, requirement] : RequirementTechTreeUtils::GetRequirementsByType(RequirementType::RESEARCH)) {
        for (const auto& [levelNumber, level] : requirement->levels) {
            const float* unlockedSiteLevel = level->attributes.Find(relatedResearch.attributeId);
            if (unlockedSiteLevel && *unlockedSiteLevel >= static_cast<float>(siteLevel))
                return {id, levelNumber};
        }
    }
    return {relatedResearch.requirementId, relatedResearch.level};
}

} // namespace

void OpenResearchForSite(const RequirementAttributeProcessed& relatedResearch, int siteLevel) {
    // `relatedResearch` raises the attribute that unlocks such sites, but perhaps not far enough for this level.
    const Ref<AttributeView> attribute = TechTreeStore::Tables().attributes[relatedResearch.attributeId];
    // For example, the player reads "for additional Job Levels".
    const std::string name = attribute && attribute->style ? attribute->style->name : "";
    const std::string reason = IsBlank(name) ? "" : Format(LocalizedString("for additional {0}"), name);
    const auto [id, level] = FindResearchThatUnlocks(siteLevel, relatedResearch);
    UIPrerequisiteService::DisplayViewForRequirementAsPrerequisite(
        id, level, /*group=*/RequirementPrerequisiteGroupFactory::GROUP, /*blockedAction=*/"", reason);
}

} // namespace Pellory
