/*
 * Adds the two badge data sources of research to the given registry through chained `Add` calls.
 */
#include "game/research/research_types.h"

#include "engine/data/type_registry.h"
#include "game/research/requirements/requirement_badges.h"

namespace Pellory {

void RegisterResearchTypes(TypeRegistry& registry) {
    registry.Add<ActionableRequirementBadgeDataSource>().Add<ResearchTimerMenuButtonBadgeDataSource>();
}

} // namespace Pellory
