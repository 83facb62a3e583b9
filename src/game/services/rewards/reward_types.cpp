/*
 * Makes the reward types known to the registry: the burst components, the detail, cost and
 * insufficient resources views, the reward grids and the summary reveal. RegisterServicesTypes
 * calls this function as one part of its own registration. The types are added without named
 * methods, so a method that has to be found by name needs an additional Method call here.
 */
#include "game/services/rewards/reward_types.h"

#include "engine/data/type_registry.h"
#include "game/services/rewards/burst/reward_burst_components.h"
#include "game/services/rewards/reveal/summary_reward_reveal_view_populator.h"
#include "game/services/rewards/ui/cost_detail_view_populator.h"
#include "game/services/rewards/ui/insufficient_resources_populator.h"
#include "game/services/rewards/ui/reward_detail_view_populator.h"
#include "game/services/rewards/ui/reward_grid_populators.h"

namespace Pellory {

void RegisterRewardTypes(TypeRegistry& registry) {
    registry.Add<RewardBurstController>().Add<RewardBurstTarget>().Add<RewardBurstGenericReward>();
    registry.Add<ScreenFillerRectController>();
    registry.Add<RewardDetailViewPopulator>().Add<RewardRefreshCountdownChildPopulator>();
    registry.Add<CostDetailViewPopulator>().Add<InsufficientResourcesPopulator>();
    registry.Add<RewardGridPopulator>().Add<CollabRewardDetailPopulator>().Add<SummaryRewardRevealViewPopulator>();
    registry.Add<RewardGridChildPopulator>().Add<RewardDescriptionGridChildPopulator>();
}

} // namespace Pellory
