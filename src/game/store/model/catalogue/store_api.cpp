/*
 * Turns each request of the shop into a server path and a dictionary of parameters, and passes
 * both to `Call` together with the caller's callbacks. No state is kept here. The two catalogue
 * requests share one set of parameters, and the two requests that hand in proof of a paid order
 * get their extra flags from a helper. The requests that buy local products or shorten cooldowns
 * also set `mustTakeEffectOnce`, since repeating them could cost the player twice.
 */
#include "game/store/model/catalogue/store_api.h"

#include "app/base_application.h"
#include "net/remote_client_configuration.h"

namespace Pellory {
namespace {

std::string BundleId() {
    return BaseApplication::Instance().BundleId();
}

// The key for the bundle id depends on the platform: "package_name" for Android, "bundle_id" for
// Apple. `QueueGetProducts` is read at each call, so a changed configuration applies to the next
// fetch.
DictionaryRef CatalogueParameters(const char* bundleKey) {
    return {{bundleKey, BundleId()},
            {"show_highlight", true},
            {"include_all_highlight_promos", true},
            {"use_queue", BaseApplication::Instance().ServerConfiguration()->QueueGetProducts}};
}

/// Adds the flags that ask for a receipt by mail, and for the promotions that the game highlights. The local server
/// ignores these flags.
DictionaryRef AskingForReceiptAndPromos(const DictionaryRef& parameters) {
    // Each caller builds its dictionary for a single request, so adding flags to it can't affect
    // another one.
    for (const char* flag : {"with_mail_receipt", "show_highlight", "include_all_highlight_promos"})
        parameters.Set(flag, true);
    return parameters;
}

} // namespace

void AndroidStoreAPI::GetProducts(RemoteSuccessCallback<Ref<GetProductsPacket>> success,
                                  RemoteFailureCallback<> failure, bool retry) {
    Call("game/android/get_products/", CatalogueParameters("package_name"), success, failure, {.retry = retry});
}

// `success` gets no packet here, unlike in the Apple call, which passes on an
// `AppleExternalStorePurchaseResult`.
void AndroidStoreAPI::PurchaseProduct(const std::string& signedData, const std::string& signature,
                                      RemoteSuccessCallback<> success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/android/purchase_product/",
         AskingForReceiptAndPromos(
             {{"package_name", BundleId()}, {"signed_data", signedData}, {"signature", signature}}),
         success, failure, {.retry = retry});
}

void AppleStoreAPI::GetProducts(RemoteSuccessCallback<Ref<GetProductsPacket>> success, RemoteFailureCallback<> failure,
                                bool retry) {
    Call("game/apple/get_products/", CatalogueParameters("bundle_id"), success, failure, {.retry = retry});
}

void AppleStoreAPI::PurchaseProducts(const std::string& transactionReceipt, bool restore,
                                     RemoteSuccessCallback<Ref<AppleExternalStorePurchaseResult>> success,
                                     RemoteFailureCallback<> failure, bool retry) {
    Call("game/apple/purchase_products/",
         AskingForReceiptAndPromos(
             {{"bundle_id", BundleId()}, {"transaction_receipt", transactionReceipt}, {"restore", restore}}),
         success, failure, {.retry = retry});
}

// Doesn't use `AskingForReceiptAndPromos`, which would set `with_mail_receipt` to true.
// `mustTakeEffectOnce` matters together with `retry`: if the answer to an order of 3 got lost and
// the repeated call counted again, the player would pay for 6.
void PurchaseAPI::BuyLocalStoreProduct(const std::string& productId, int64_t amount,
                                       RemoteSuccessCallback<Ref<RewardCollectingPacket>> success,
                                       RemoteFailureCallback<> failure, bool retry) {
    Call("game/purchase/buy_local_store_product/",
         {{"product_id", productId},
          {"product_count", amount},
          {"with_mail_receipt", false},
          {"include_all_highlight_promos", true}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Sends the end of the cooldown as the client knows it, so that the server can compare it with its
// own date.
void PurchaseAPI::SpeedupProductCooldownWithPoints(const std::string& productId, int64_t expectedCooldownEndDate,
                                                   RemoteSuccessCallback<> success, RemoteFailureCallback<> failure,
                                                   bool retry) {
    Call("game/purchase/speedup_product_cooldown_with_points/",
         {{"product_id", productId}, {"expected_cooldown_end_date", expectedCooldownEndDate}}, success, failure,
         {.retry = retry, .mustTakeEffectOnce = true});
}

void PurchaseAPI::SpeedupProductCooldownWithTokens(const std::string& productId, int speedupTokenId, int amount,
                                                   int64_t expectedCooldownEndDate, RemoteSuccessCallback<> success,
                                                   RemoteFailureCallback<> failure, bool retry) {
    Call("game/purchase/speedup_product_cooldown_with_tokens/",
         {{"product_id", productId},
          {"speedup_token_id", speedupTokenId},
          {"amount", amount},
          {"expected_cooldown_end_date", expectedCooldownEndDate}},
         success, failure, {.retry = retry, .mustTakeEffectOnce = true});
}

// Passes no options, so the defaults of `Call` apply.
void SharedStoreAPI::FetchIAPPurchaseHistory(RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    Call("game/store/get_iap_purchase_history/", {}, success, failure);
}

} // namespace Pellory
