/*
 * Adds the interface's reward types, such as the burst, detail views and grids, to a type
 * registry. Unlike a `Registration` object, the function has no effect until a caller passes it
 * the registry.
 */
#include "game/common/rewards/reward_types.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/rewards/reward_burst_components.h"
#include "game/common/ui/rewards/reward_grid_populators.h"
#include "game/inventory/ui/rewards/cost_detail_view_populator.h"
#include "game/inventory/ui/rewards/reward_detail_view_populator.h"
#include "game/inventory/ui/rewards/summary_reward_reveal_view_populator.h"
#include "game/store/ui/insufficient_resources_populator.h"

namespace Pellory {

void RegisterRewardTypes(TypeRegistry& registry) {
    // `Add` returns an object that accepts the next `Add`, so related types can share one
    // statement.
    registry.Add<RewardBurstController>().Add<RewardBurstTarget>().Add<RewardBurstGenericReward>();
    registry.Add<ScreenFillerRectController>();
    registry.Add<RewardDetailViewPopulator>().Add<RewardRefreshCountdownChildPopulator>();
    registry.Add<CostDetailViewPopulator>().Add<InsufficientResourcesPopulator>();
    registry.Add<RewardGridPopulator>().Add<CollabRewardDetailPopulator>().Add<SummaryRewardRevealViewPopulator>();
    registry.Add<RewardGridChildPopulator>().Add<RewardDescriptionGridChildPopulator>();
}

} // namespace Pellory
