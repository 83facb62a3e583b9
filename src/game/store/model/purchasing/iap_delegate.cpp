/*
 * Runs one purchase at a time on top of `BaseStoreIAP`, and links the delivery of a paid order to
 * the purchase that is waiting for it. `Initialize` creates the store object, so it must run
 * before products are requested, orders are delivered or a purchase starts.
 * `PurchaseConsumableProduct` records the running purchase, and the handler from
 * `PurchaseCompletionAction` later ends it. On Android, a set of payloads also keeps the same
 * order from being delivered twice at once.
 */
#include "game/store/model/purchasing/iap_delegate.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/store/model/purchasing/base_store_iap.h"
#include "runtime/console.h"
#include "runtime/json.h"
#include "runtime/text.h"

namespace Nuvo {

void BaseIAPDelegate::Initialize() {
    logPrefix = Logging::GetLogPrefix(this);
    Logging::Log("{0}: Initializing", logPrefix);
    // Support is unknown again until `SetBillingSupported` is called.
    billingSupported.reset();
    baseStoreIAP = New<BaseStoreIAP>(*this);
}

void BaseIAPDelegate::RequestProductData(const IAPIdentifiers& iapIdentifiers,
                                         RequestProductDataCompletionHandler completionHandler) {
    Logging::Log("{0}: Requesting product data: {1}", logPrefix, Join(iapIdentifiers.GetAllIds().ToVector(), ","));
    baseStoreIAP->FetchAdditionalProduts(iapIdentifiers, std::move(completionHandler));
}

void BaseIAPDelegate::DeliverOpenOrders() {
    baseStoreIAP->FetchPurchases();
}

void BaseIAPDelegate::DeliverOpenOrdersLater() {
    baseStoreIAP->FetchPurchasesLater();
}

void BaseIAPDelegate::PurchaseConsumableProduct(const std::string& productId,
                                                PurchaseCompletionHandler completionHandler) {
    if (IsInPurchase()) {
        Logging::LogError("{0}: Trying to purchase while in purchase consumable product flow: {1}", logPrefix,
                          productId);
        return completionHandler(/*successful=*/false, IAPErrorCode::EXISTING_PURCHASE_PENDING,
                                 LocalizedString("Another purchase is in progress. Please try again later."));
    }
    Logging::Log("{0}: Purchase consumable product: {1}", logPrefix, productId);
    // The purchase is recorded before the store is called, so that a result arriving during that
    // call already finds it.
    purchase = New<Purchase>();
    purchase->productId = productId;
    purchase->completion = std::move(completionHandler);
    baseStoreIAP->PurchaseProduct(productId);
}

// Matches by product id: while "a" is being bought, an order for "b" gets a null handler, and the
// purchase of "a" keeps running. The returned handler shares ownership of the purchase, so the
// completion stays alive while it runs.
PurchaseCompletionHandler BaseIAPDelegate::PurchaseCompletionAction(const std::string& productId) {
    if (!purchase || purchase->productId != productId)
        return nullptr;
    return {this,
            [this, startedPurchase = purchase](bool successful, IAPErrorCode errorCode, const std::string& error) {
                // An error in the completion is only logged, so that the purchase still ends below.
                RunAndLogErrors(this, [&] { startedPurchase->completion.RunOnce(successful, errorCode, error); });
                // This handler only ends the purchase for which it was made, and not a later one.
                if (purchase == startedPurchase)
                    purchase = nullptr;
            }};
}

// Before `Initialize` there is no store object, and the result is empty.
std::vector<Ref<PlatformProduct>> BaseIAPDelegate::GetProducts() const {
    return baseStoreIAP ? baseStoreIAP->GetProducts() : std::vector<Ref<PlatformProduct>>();
}

Ref<PlatformProduct> BaseIAPDelegate::GetProduct(const std::string& productId) const {
    return baseStoreIAP ? baseStoreIAP->GetProduct(productId) : nullptr;
}

void AndroidIAPDelegate::ProcessDeliverPurchase(const std::string& productId, const std::string& payload,
                                                ConfirmPendingPurchaseHandler confirmPurchaseHandler) {
    // A repeated call runs neither of its handlers. The delivery that is already running reports
    // the result.
    if (!ordersInDelivery.Add(payload))
        return Logging::Log("{0}: Still delivering: {1}", logPrefix, productId);
    const auto onEnd = [this, productId, payload](bool successful, IAPErrorCode errorCode, const std::string& error) {
        // Once the payload is removed, the same order can be delivered again, for example after a
        // failure.
        ordersInDelivery.Remove(payload);
        // Looked up when the delivery ends, so it also finds a purchase that started in the
        // meantime.
        const PurchaseCompletionHandler completePurchase = PurchaseCompletionAction(productId);
        completePurchase(successful, errorCode, error);
    };
    // Empty if the payload isn't a JSON object.
    const auto convertedPayload = Json::TryParse(payload).value_or(Value()).AsOrDefault<DictionaryRef>();
    // The subclass must run the completion handler on every path. Otherwise the payload stays in
    // the set, and later deliveries of this order are skipped.
    DeliverGooglePurchase(productId, convertedPayload, {this, onEnd}, std::move(confirmPurchaseHandler));
}

} // namespace Nuvo
