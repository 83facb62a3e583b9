#include "game/realm/ui/march/world_pve_utils.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/march/site_research.h"

namespace Pellory {

std::optional<RequirementAttributeProcessed> WorldPveUtils::GetResearchForPveContext(const DictionaryRef& context) {
    return ResearchFromAttributeUtils::GetFirstResearchForAttributeGroup(
        PelloryAttributeGroups::PVE_LEVEL_UNLOCK_ATTRIBUTE_GROUP, context);
}

void WorldPveUtils::OpenResearchViewForPveContext(const WorldPve& rival) {
    // Research unlocks the levels of rivals. The tables can define this separately for each conflict type.
    if (const auto research = GetResearchForPveContext(WorldPveExtension::GetConflictTypeContext(rival))) {
        OpenResearchForSite(*research, /*siteLevel=*/rival.level);
    } else {
        Logging::LogError(
            Format("WorldPveUtils - OpenResearchViewForPveContext - Processed Requirement null for {0}", rival.id));
    }
}

} // namespace Pellory
