/*
 * Declares the shop's requests to the server. They are static and return nothing, so the outcome
 * is reported through the `success` and `failure` callbacks. Real-money orders go through a
 * separate class for each app store, because each store proves a payment in its own way: signed
 * data with a signature, or a transaction receipt.
 */
#pragma once

#include "foundation/singletons/singleton.h"
#include "game/store/records/product_details.h"
#include "game/store/records/purchase_result.h"
#include "net/base_api.h"

namespace Pellory {

// `StoreService::Refresh` fetches the catalogue through this class on every platform, so a change
// to `GetProducts` here affects Apple devices too.
class AndroidStoreAPI : public BaseAPI {
public:
    static void GetProducts(RemoteSuccessCallback<Ref<GetProductsPacket>> success, RemoteFailureCallback<> failure,
                            bool retry);
    /// Asks the server to check the receipt of a paid order, and to deliver the order.
    static void PurchaseProduct(const std::string& signedData, const std::string& signature,
                                RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry);
};

class AppleStoreAPI : public BaseAPI {
public:
    static void GetProducts(RemoteSuccessCallback<Ref<GetProductsPacket>> success, RemoteFailureCallback<> failure,
                            bool retry);
    // `restore` is sent along with the receipt, and the same request serves both new and restored
    // purchases.
    static void PurchaseProducts(const std::string& transactionReceipt, bool restore,
                                 RemoteSuccessCallback<Ref<AppleExternalStorePurchaseResult>> success,
                                 RemoteFailureCallback<> failure, bool retry);
};

/// The calls for purchases that cost no real money.
class PurchaseAPI : public BaseAPI {
public:
    // `amount` is sent as it is, under the name `product_count`, so the caller must choose a valid
    // number.
    static void BuyLocalStoreProduct(const std::string& productId, int64_t amount,
                                     RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                                     RemoteFailureCallback<> failure, bool retry);
    static void SpeedupProductCooldownWithPoints(const std::string& productId, int64_t expectedCooldownEndDate,
                                                 RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                 bool retry);
    static void SpeedupProductCooldownWithTokens(const std::string& productId, int speedupTokenId, int amount,
                                                 int64_t expectedCooldownEndDate, RemoteSuccessCallback<> success,
                                                 RemoteFailureCallback<> failure, bool retry);
};

class SharedStoreAPI : public BaseAPI {
public:
    // Both callbacks are optional, since the history itself arrives in `StoreStore`. A caller
    // needs them only to learn how the request ended.
    static void FetchIAPPurchaseHistory(RemoteSuccessCallback<> success = {}, RemoteFailureCallback<> failure = {});
};

class SharedStoreManager : public Singleton<SharedStoreManager> {
public:
    /// Fetches the player's purchase history, which arrives in `StoreStore`. Failures are ignored.
    void FetchIAPPurchaseHistory() const { SharedStoreAPI::FetchIAPPurchaseHistory(); }
};

} // namespace Pellory
