#include "game/realm/ui/march/resource_node_utils.h"

#include "foundation/logging/logging.h"
#include "game/common/attributes/pellory_attribute_groups.h"
#include "game/realm/records/resource_node.h"
#include "game/realm/ui/march/site_research.h"

namespace Pellory {

std::optional<RequirementAttributeProcessed>
ResourceNodeUtils::GetResearchForResourceContext(const DictionaryRef& context) {
    return ResearchFromAttributeUtils::GetFirstResearchForAttributeGroup(
        PelloryAttributeGroups::GATHERING_NODE_LEVEL_UNLOCK, context);
}

void ResourceNodeUtils::OpenResearchViewForResource(const ResourceNode& node) {
    // One attribute unlocks the levels of all jobs, so the context needs no details about this job.
    if (const auto research = GetResearchForResourceContext(/*context=*/{})) {
        OpenResearchForSite(*research, /*siteLevel=*/node.level);
    } else {
        Logging::LogError(
            Format("ResourceNodeUtils - OpenResearchViewForResource - Processed Requirement null for {0}", node.id));
    }
}

} // namespace Pellory
