/*
 * Registers research's badge data sources, populators, tree connection and cheat provider with the
 * `TypeRegistry` that it is given. `Add` takes the type as a template argument and returns
 * something with a further `Add`, so the calls can be chained. A type that is added here also
 * needs its header included above.
 */
#include "game/research/research_registration.h"

#include "engine/data/type_registry.h"
#include "game/research/model/requirement_badges.h"
#include "game/research/ui/requirement_cheat_provider.h"
#include "game/research/ui/research_detail_populator.h"
#include "game/research/ui/research_list_populator.h"
#include "game/research/ui/research_upgrade_populator.h"
#include "game/research/ui/timed_requirement_populators.h"
#include "game/research/ui/tree/research_tree_connection.h"
#include "game/research/ui/unmet_research_populator.h"

namespace Pellory {

void RegisterResearchTypes(TypeRegistry& registry) {
    registry.Add<ActionableRequirementBadgeDataSource>().Add<ResearchTimerMenuButtonBadgeDataSource>();
    registry.Add<UnmetResearchPopulator>().Add<RequirementCheatProvider>();
    registry.Add<ResearchListPopulator>().Add<ResearchUpgradePopulator>();
    registry.Add<ResearchDetailPopulator>().Add<ResearchTreeConnection>();
    registry.Add<ActiveTimedRequirementHudPopulator>().Add<ActiveTimedRequirementDetailViewPopulator>();
}

} // namespace Pellory
