#pragma once

#include "game/research/model/research_from_attribute_utils.h"

namespace Pellory {

struct WorldPve;

/// Shows the player the research that unlocks rivals of a certain level.
class WorldPveUtils {
public:
    static std::optional<RequirementAttributeProcessed> GetResearchForPveContext(const DictionaryRef& context);
    static void OpenResearchViewForPveContext(const WorldPve& rival);
};

} // namespace Pellory
