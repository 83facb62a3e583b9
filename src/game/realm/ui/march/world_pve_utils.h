#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct WorldPve;

/// Leads the player to the research that unlocks a target's level.
class WorldPveUtils {
public:
    static std::optional<RequirementAttributeProcessed> GetResearchForPveContext(const ValueDictionary& context);
    static void OpenResearchViewForPveContext(const WorldPve& pve);
};

} // namespace Pellory
