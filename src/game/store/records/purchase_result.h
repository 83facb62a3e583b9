#pragma once

#include "game/common/records/reward_collecting_packet.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

#include <vector>

namespace Pellory {

/// The server's answer to a real-money purchase.
struct ExternalStorePurchaseResult : RewardCollectingPacket {
    /// The ids of the products that the server has delivered.
    std::vector<std::string> productIds;
    std::vector<Ref<Reward>> bonusRewards;

    static void Describe(Fields<ExternalStorePurchaseResult>& fields);
};

struct AppleExternalStorePurchaseResult : ExternalStorePurchaseResult {
    std::vector<std::string> transactionIds;

    static void Describe(Fields<AppleExternalStorePurchaseResult>& fields);
};

/// How often the player has bought one real-money product.
struct IAPPurchaseCountDetails : Object {
    std::string productId;
    int purchaseCount = 0;
    int price = 0;

    static void Describe(Fields<IAPPurchaseCountDetails>& fields);
};

} // namespace Pellory
