#include "game/services/rewards/reward_types.h"

#include "engine/data/type_registry.h"
#include "game/services/rewards/burst/reward_burst_components.h"
#include "game/services/rewards/ui/cost_detail_view_populator.h"
#include "game/services/rewards/ui/reward_detail_view_populator.h"
#include "game/services/rewards/ui/reward_grid_populators.h"

namespace Pellory {

void RegisterRewardTypes(TypeRegistry& registry) {
    registry.Add<RewardBurstController>().Add<RewardBurstTarget>().Add<RewardBurstGenericReward>();
    registry.Add<ScreenFillerRectController>();
    registry.Add<RewardDetailViewPopulator>().Add<RewardRefreshCountdownChildPopulator>();
    registry.Add<CostDetailViewPopulator>();
    registry.Add<RewardGridPopulator>().Add<CollabRewardDetailPopulator>();
    registry.Add<RewardGridChildPopulator>().Add<RewardDescriptionGridChildPopulator>();
}

} // namespace Pellory
