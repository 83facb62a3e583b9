#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct ResourceNode;

/// Shows the player the research that unlocks jobs of a certain level.
class ResourceNodeUtils {
public:
    static std::optional<RequirementAttributeProcessed> GetResearchForResourceContext(const DictionaryRef& context);
    static void OpenResearchViewForResource(const ResourceNode& node);
};

} // namespace Pellory
