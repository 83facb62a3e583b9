/*
 * Maps the records about real-money purchases. The Apple result builds on the general one, which
 * builds on `RewardCollectingPacket`, so it reads the keys of all three. `IAPPurchaseCountDetails`
 * stands apart from this chain.
 */
#include "game/store/records/purchase_result.h"

#include "game/common/records/reward.h"
#include "runtime/fields.h"

namespace Pellory {

void ExternalStorePurchaseResult::Describe(Fields<ExternalStorePurchaseResult>& fields) {
    fields.Inherit<RewardCollectingPacket>()
        .Add("product_ids", &ExternalStorePurchaseResult::productIds)
        .Add("bonus_rewards", &ExternalStorePurchaseResult::bonusRewards);
}

// Only adds the transaction ids; a key added to the general result is read here as well.
void AppleExternalStorePurchaseResult::Describe(Fields<AppleExternalStorePurchaseResult>& fields) {
    fields.Inherit<ExternalStorePurchaseResult>().Add("transaction_ids",
                                                      &AppleExternalStorePurchaseResult::transactionIds);
}

void IAPPurchaseCountDetails::Describe(Fields<IAPPurchaseCountDetails>& fields) {
    fields.Add("product_id", &IAPPurchaseCountDetails::productId)
        .Add("purchase_count", &IAPPurchaseCountDetails::purchaseCount)
        .Add("price", &IAPPurchaseCountDetails::price);
}

} // namespace Pellory
