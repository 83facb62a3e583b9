#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct ResourceNode;
struct WorldPve;

/// Leads the player to the research that unlocks a node's level.
class ResourceNodeUtils {
public:
    static std::optional<RequirementAttributeProcessed> GetResearchForResourceContext(const ValueDictionary& context);
    static void OpenResearchViewForResource(const ResourceNode& node);
};

/// Leads the player to the research that unlocks a target's level.
class WorldPveUtils {
public:
    static std::optional<RequirementAttributeProcessed> GetResearchForPveContext(const ValueDictionary& context);
    static void OpenResearchViewForPveContext(const WorldPve& pve);
};

} // namespace Pellory
