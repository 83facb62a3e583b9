#pragma once

#include "platform/device/platform_product.h"
#include "runtime/callback.h"
#include "runtime/hash_set.h"

namespace Nuvo {

enum class IAPErrorCode {
    /// The app store has reported no error. The purchase may still have failed, for example because the server couldn't
    /// deliver the product.
    NONE = 0,
    USER_CANCELLED = -1005,
    UNKNOWN_ERROR = -1008,
    SERVICE_UNAVAILABLE = -6000,
    DUPLICATE_TRANSACTION = -10000,
    EXISTING_PURCHASE_PENDING = -10001,
    PAYMENT_DECLINED = -10002,
    PRODUCT_UNAVAILABLE = -10003,
    SIGNATURE_INVALID = -10004,
};

using PurchaseCompletionHandler = Completion<void(bool successful, IAPErrorCode errorCode, const std::string& error)>;
/// `products` is empty if the request has failed.
using RequestProductDataCompletionHandler = Completion<void(const std::vector<Ref<PlatformProduct>>& products)>;
/// Confirms to the app store that an order was delivered. Until then, the app store offers the order again at each
/// start of the game.
using ConfirmPendingPurchaseHandler = Completion<>;

struct IAPIdentifiers {
    std::vector<std::string> consumableIds{};
    std::vector<std::string> subscriptionIds{};
    std::vector<std::string> nonConsumableIds{};

    int Length() const {
        return static_cast<int>(consumableIds.size() + subscriptionIds.size() + nonConsumableIds.size());
    }

    HashSet<std::string> GetAllIds() const {
        HashSet<std::string> ids(consumableIds);
        ids.AddAll(subscriptionIds);
        ids.AddAll(nonConsumableIds);
        return ids;
    }
};

} // namespace Nuvo
