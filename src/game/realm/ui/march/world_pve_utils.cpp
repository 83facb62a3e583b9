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

void WorldPveUtils::OpenResearchViewForPveContext(const WorldPve& pve) {
    // Research unlocks the levels of rivals. The tables can define this separately for each conflict type.
    if (const auto research = GetResearchForPveContext(WorldPveExtension::GetConflictTypeContext(pve))) {
        OpenResearchForSite(*research, /*siteLevel=*/pve.level);
    } else {
        Logging::LogError(
            Format("WorldPveUtils - OpenResearchViewForPveContext - Processed Requirement null for {0}", pve.id));
    }
}

} // namespace Pellory
