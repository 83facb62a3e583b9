#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct ResourceNode;

/// Leads the player to the research that unlocks a node's level.
class ResourceNodeUtils {
public:
    static std::optional<RequirementAttributeProcessed> GetResearchForResourceContext(const ValueDictionary& context);
    static void OpenResearchViewForResource(const ResourceNode& node);
};

} // namespace Pellory
