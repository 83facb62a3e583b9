/*
 * Makes observing amounts an error for factories that don't override it.
 */
#include "game/common/rewards/reward_detail_factory.h"

namespace Pellory {

Callback<> AbstractRewardDetailFactory::AddObservationOnAmountChange(int, const AmountObserver&) const {
    // `RewardService::AddObservationOnAmountChangeSafe` catches this type and returns null
    // instead.
    throw NotImplementedError(ShortTypeName(typeid(*this)) + " cannot observe amounts");
}

} // namespace Pellory
