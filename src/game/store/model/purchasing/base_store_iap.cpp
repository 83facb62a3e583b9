/*
 * Leads the app store through a fixed sequence: initialize the platform services, connect, fetch
 * products one request at a time, then fetch the player's orders. `ServeRequests` starts one step,
 * and the callbacks of the steps before the last call it again or fail the queued requests.
 * Purchases bypass the queue but need a product that is already fetched. Orders go to the delegate
 * for delivery, and pending ones carry a callback that confirms them. A purchase refused as
 * already owned waits in `purchasesRefusedAsOwned` until the fetched orders show whether there is
 * something to deliver.
 */
#include "game/store/model/purchasing/base_store_iap.h"

#include "app/metrics/shared_metrics_manager.h"
#include "engine/frame/scheduler.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/store/model/purchasing/iap_delegate.h"
#include "runtime/console.h"
#include "runtime/json.h"
#include "runtime/text.h"

#include <algorithm>

namespace Nuvo {
namespace {

constexpr const char* logPrefix = "BaseStoreIAP";
constexpr double purchasesRetrySeconds = 60;

// Gives an empty id for a missing product, so that callers can log or look up an order without a
// null check.
std::string IdOf(const Ref<PlatformProduct>& product) {
    return product ? product->definition.id : "";
}

// The result points into `orders`, so it is valid only while that vector is unchanged. It is null
// if no order matches.
const Order* FindOrder(const std::vector<Order>& orders, const std::string& productId) {
    const auto found = std::ranges::find(orders, productId, [](const Order& order) { return IdOf(order.product); });
    return found == orders.end() ? nullptr : &*found;
}

} // namespace

BaseStoreIAP::BaseStoreIAP(BaseIAPDelegate& delegate) : baseIAPDelegate(&delegate) {
    InitializePlatformServices();
}

// Several store reasons share one code. Both kinds of cancellation become `USER_CANCELLED`, for
// which the default callback of `BaseIAPController` shows no error. Reasons not listed become
// `UNKNOWN_ERROR`.
IAPErrorCode BaseStoreIAP::GetErrorCode(PurchaseFailureReason reason) {
    using enum PurchaseFailureReason;
    switch (reason) {
    case PurchasingUnavailable:
    case StoreNotConnected:
    case NotSupported: return IAPErrorCode::SERVICE_UNAVAILABLE;
    case ExistingPurchasePending: return IAPErrorCode::EXISTING_PURCHASE_PENDING;
    case ProductUnavailable: return IAPErrorCode::PRODUCT_UNAVAILABLE;
    case SignatureInvalid:
    case ValidationFailure: return IAPErrorCode::SIGNATURE_INVALID;
    case UserCancelled:
    case OrderCancelled: return IAPErrorCode::USER_CANCELLED;
    case PaymentDeclined: return IAPErrorCode::PAYMENT_DECLINED;
    case DuplicateTransaction: return IAPErrorCode::DUPLICATE_TRANSACTION;
    default: return IAPErrorCode::UNKNOWN_ERROR;
    }
}

void BaseStoreIAP::LogError(const std::string& step, const std::string& message) {
    Logging::LogError("{0}: {1} - {2}", logPrefix, step, message);
    SharedMetricsManager::LogError(logPrefix, {{"step", step}, {"message", message}});
}

Ref<PlatformProduct> BaseStoreIAP::GetProduct(const std::string& productId) const {
    return AppStore::Current().Products().Get(productId);
}

void BaseStoreIAP::InitializePlatformServices() {
    // Set before the call, so that `ServeRequests` can't start a second initialization while this
    // one runs, and a callback that runs at once isn't overwritten. `ConnectToStore` keeps the
    // same order.
    platformServicesState = ServiceState::initializing;
    AppStore::Current().InitializeServices("Production", {this, &BaseStoreIAP::OnPlatformServicesInitialization});
}

void BaseStoreIAP::OnPlatformServicesInitialization(bool success) {
    // After a failure the state is `notInitialized` again, so the next call of `ServeRequests`
    // with work to do retries the initialization.
    platformServicesState = success ? ServiceState::initialized : ServiceState::notInitialized;
    if (!success) {
        LogError("OnPlatformServicesInitialization", "The platform services failed to initialize");
        return FailRequests();
    }
    Logging::Log("{0}: The platform services are initialized", logPrefix);
    ServeRequests();
}

void BaseStoreIAP::FetchAdditionalProduts(const IAPIdentifiers& iapIdentifiers,
                                          RequestProductDataCompletionHandler handler) {
    // Requests are served in the order of arrival. If the services or the connection fail, the
    // handler gets an empty list.
    productRequests.push_back({iapIdentifiers, std::move(handler)});
    ServeRequests();
}

void BaseStoreIAP::FetchPurchases() {
    // This is a flag, not a queue: several calls before the fetch starts lead to a single fetch.
    fetchPurchasesWhenProductsReady = true;
    ServeRequests();
}

void BaseStoreIAP::FetchPurchasesLater() {
    fetchPurchasesWhenProductsReady = true;
    const Callback<> retry{this, &BaseStoreIAP::ServeRequests};
    // Repeated failures share one timer. The flag stays set meanwhile, so another call of
    // `ServeRequests` may do the fetch earlier. The timer then finds the flag cleared and has no
    // purchases to fetch.
    if (!Scheduler::IsScheduled(retry))
        Scheduler::After(purchasesRetrySeconds, retry);
}

// While the services or the connection are being set up, or products are being fetched, this
// returns and leaves the work queued. Product requests go before the fetch of purchases, which
// starts only when their queue is empty.
void BaseStoreIAP::ServeRequests() {
    if (productRequests.empty() && !fetchPurchasesWhenProductsReady)
        return;
    // Take only one step. If another one must follow, this function runs again afterwards.
    if (platformServicesState == ServiceState::notInitialized)
        InitializePlatformServices();
    else if (PlatformServicesInitialized() && storeConnection == ServiceState::notInitialized)
        ConnectToStore();
    else if (storeConnection != ServiceState::initialized || isFetchingProducts)
        return;
    else if (!productRequests.empty())
        FetchProducts();
    else {
        // Cleared before the call, so that a failure reported during it can set the flag again
        // through `FetchPurchasesLater`.
        fetchPurchasesWhenProductsReady = false;
        AppStore::Current().FetchPurchases();
    }
}

void BaseStoreIAP::ConnectToStore() {
    storeConnection = ServiceState::initializing;
    Logging::Log("{0}: Connecting to the store", logPrefix);
    AppStore::Current().Connect(this);
}

void BaseStoreIAP::OnStoreConnected() {
    storeConnection = ServiceState::initialized;
    Logging::Log("{0}: Connected to the store successfully", logPrefix);
    // Each new connection asks for the player's orders. This also resumes the queued product
    // requests, which are served first.
    FetchPurchases();
}

void BaseStoreIAP::OnStoreDisconnected(const std::string& message, bool isRetryable) {
    LogError("OnStoreDisconnected",
             Format("Failed to connect to the store, message {0}, retryable {1}", message, isRetryable));
    storeConnection = ServiceState::notInitialized;
    // A permanent failure also drops the wish to fetch purchases. Otherwise `FailRequests` below
    // would schedule a retry.
    if (!isRetryable) {
        baseIAPDelegate->SetBillingSupported(false);
        fetchPurchasesWhenProductsReady = false;
    }
    FailRequests();
}

void BaseStoreIAP::FailRequests() {
    // With no fetch active, `CompleteActiveFetchIfDone` ignores a result that still arrives.
    isFetchingProducts = false;
    // The queue is emptied before the handlers run. A handler that requests products again adds to
    // the new queue and doesn't disturb this loop.
    for (const ProductRequest& request : std::exchange(productRequests, {}))
        RunAndLogErrors(this, [&] { request.productListReceivedAction({}); });
    if (fetchPurchasesWhenProductsReady)
        FetchPurchasesLater();
}

// Leaves out blank ids, and products that were fetched earlier.
std::vector<ProductDefinition> BaseStoreIAP::GetProductsToFetch(const IAPIdentifiers& identifiers) const {
    std::vector<ProductDefinition> missingProducts;
    const auto addMissing = [&](const std::vector<std::string>& ids, ProductKind kind) {
        for (const std::string& id : ids) {
            if (!IsBlank(id) && !GetProduct(id))
                missingProducts.push_back({id, kind});
        }
    };
    addMissing(identifiers.consumableIds, ProductKind::Consumable);
    addMissing(identifiers.subscriptionIds, ProductKind::Subscription);
    addMissing(identifiers.nonConsumableIds, ProductKind::NonConsumable);
    return missingProducts;
}

void BaseStoreIAP::FetchProducts() {
    // The request stays at the front of the queue during the fetch, because
    // `CompleteActiveFetchIfDone` takes it from there.
    const ProductRequest& request = productRequests.front();
    const std::vector<ProductDefinition> missingProducts = GetProductsToFetch(request.identifiers);
    Logging::Log("{0}: Fetching {1} products", logPrefix, missingProducts.size());
    isFetchingProducts = true;
    // The ids are recorded before the store is asked, so that even an immediate answer can be
    // ticked off. For example, if one of three ids is known already, two are pending. One may be
    // fetched and the other fail, in separate calls, and the second call completes the request.
    pendingFetchProductIds.Clear();
    for (const ProductDefinition& product : missingProducts)
        pendingFetchProductIds.Add(product.id);
    // Without a call to the store no callback would follow, so a request whose products are all
    // known is completed here.
    if (missingProducts.empty())
        CompleteActiveFetchIfDone();
    else
        AppStore::Current().FetchProducts(missingProducts);
}

void BaseStoreIAP::OnProductsFetched(const std::vector<Ref<PlatformProduct>>& products) {
    for (const Ref<PlatformProduct>& product : products)
        pendingFetchProductIds.Remove(product->definition.id);
    CompleteActiveFetchIfDone();
}

void BaseStoreIAP::OnProductsFetchFailed(const std::vector<ProductDefinition>& failed, const std::string& reason) {
    for (const ProductDefinition& definition : failed) {
        LogError("OnProductsFetchFailed",
                 Format("Failed to fetch productsId - {0}, reason - {1}", definition.id, reason));
        pendingFetchProductIds.Remove(definition.id);
    }
    // An empty list names no product to tick off, so it is taken as the failure of the whole
    // fetch. Clearing the pending ids lets the request finish with those of its products that are
    // known already.
    const bool hasWholeFetchFailed = failed.empty();
    if (hasWholeFetchFailed) {
        LogError("OnProductsFetchFailed", "Failed to fetch products, reason - " + reason);
        pendingFetchProductIds.Clear();
    }
    CompleteActiveFetchIfDone();
}

void BaseStoreIAP::CompleteActiveFetchIfDone() {
    if (!isFetchingProducts || !pendingFetchProductIds.IsEmpty())
        return;
    // The request leaves the queue and the flag is reset before its handler runs, since the
    // handler may queue another request that starts at once. In that case `ServeRequests` below
    // finds a fetch in progress and returns.
    const ProductRequest request = std::move(productRequests.front());
    productRequests.pop_front();
    isFetchingProducts = false;
    DeliverFetchedProducts(request);
    ServeRequests();
}

void BaseStoreIAP::DeliverFetchedProducts(const ProductRequest& request) const {
    const HashSet<std::string> ids = request.identifiers.GetAllIds();
    std::vector<Ref<PlatformProduct>> products;
    // Searches all products known to the store, not just the new ones, because
    // `GetProductsToFetch` left out those fetched earlier. The result follows the store's order,
    // not that of the request.
    for (const Ref<PlatformProduct>& product : GetProducts()) {
        if (!ids.Contains(IdOf(product)))
            continue;
        if (IsProductValid(product))
            products.push_back(product);
        else
            LogError("DeliverFetchedProducts", "Failed to fetch productsId - " + IdOf(product));
    }
    // An error in the callback must not prevent the next requests.
    RunAndLogErrors(this, [&] { request.productListReceivedAction(products); });
}

void BaseStoreIAP::PurchaseProduct(const std::string& productId) {
    const Ref<PlatformProduct> product = GetProduct(productId);
    if (!IsProductValid(product)) {
        LogError("PurchaseProduct",
                 Format("Failed to initiate purchase of product [{0}] failed: product not fetched", productId));
        return ReportPurchaseFailure(productId, PurchaseFailureReason::ProductUnavailable, /*details=*/{});
    }
    // Remembered before the call, because `OnPurchaseFailed` falls back on it when the failed
    // order has no known product.
    purchasingProductId = productId;
    AppStore::Current().Purchase(product);
}

void BaseStoreIAP::OnPurchasePending(const Order& order) {
    if (!order.product)
        return LogError("OnPurchasePending", "Received a pending order without a product, leaving it unconfirmed");
    Logging::Log("{0}: Purchase {1} succeeded: {2}", logPrefix, order.product->definition.kind, IdOf(order.product));
    // The order is confirmed only when the delegate runs this callback, not when delivery starts.
    // The lambda copies the order, because the reference may not outlive this call.
    Deliver(order, [order] { AppStore::Current().Confirm(order); });
}

void BaseStoreIAP::Deliver(const Order& order, ConfirmPendingPurchaseHandler confirm) {
    // Delivery settles an earlier refusal of this product, so `OnPurchasesFetched` won't report it
    // as failed.
    purchasesRefusedAsOwned.Remove(IdOf(order.product));
    baseIAPDelegate->ProcessDeliverPurchase(IdOf(order.product), GetPayload(order.receipt), std::move(confirm));
}

// Takes the text under "payload" from the JSON receipt: {"payload": "abc"} gives abc. If reading
// fails, the error is logged and the payload is empty, but `Deliver` still passes the order on.
std::string BaseStoreIAP::GetPayload(const std::string& receipt) {
    try {
        return Json::Parse(receipt).AsDictionary().At("payload").AsText();
    } catch (const Error& error) {
        LogError("GetPayload", Format("Failed to parse receipt, {0}", error));
        return {};
    }
}

// Runs after the delivery callback has asked for confirmation. A failure here is only logged and
// isn't reported as a failed purchase.
void BaseStoreIAP::OnPurchaseConfirmed(const Order& order, const std::optional<FailedOrder>& failure) {
    if (!failure)
        return Logging::Log("{0}: Purchase confirmed: {1}", logPrefix, IdOf(order.product));
    LogError("OnPurchaseConfirmed", Format("Failed to confirm purchase: {0}, reason: {1}, message: {2}",
                                           IdOf(order.product), failure->reason, failure->details));
}

void BaseStoreIAP::OnPurchaseDeferred(const ProductDefinition& product) {
    Logging::Log("{0}: Purchase deferred, awaiting approval: {1}", logPrefix, product.id);
    // End the purchase here, because its approval, for example by a parent, may take days. The approved order is
    // delivered later, like an order from an earlier launch.
    baseIAPDelegate->PurchaseCompletionAction(product.id)(
        /*successful=*/false, IAPErrorCode::NONE,
        LocalizedString("Your purchase has to be approved first, for example by a parent. Then you'll get it."));
}

void BaseStoreIAP::OnPurchaseFailed(const FailedOrder& order) {
    const auto kind = order.product ? std::optional(order.product->definition.kind) : std::nullopt;
    LogError("OnPurchaseFailed", Format("Purchase [{0}] failed: {1}, reason: {2}, message: {3}", kind,
                                        IdOf(order.product), order.reason, order.details));
    // If the failed order has no known product, use the one whose purchase was last passed to the app store.
    const std::string productId = GetProduct(IdOf(order.product)) ? IdOf(order.product) : purchasingProductId;
    // When this returns true, the failure isn't reported yet. `OnPurchasesFetched` or
    // `OnPurchasesFetchFailed` settles it later.
    if (TryDeliverExistingOrder(productId, order))
        return;
    // An earlier failure for this product may still be waiting for the player's orders. Drop it, so that only this one
    // is reported.
    purchasesRefusedAsOwned.Remove(productId);
    ReportPurchaseFailure(productId, order.reason, order.details);
}

// Recognizes an owned product by the text in the failure's details. The first refusal is stored
// with its reason and starts a fetch of the orders. A second one before the fetch ends returns
// false, and `OnPurchaseFailed` then drops the stored entry and reports the new failure.
bool BaseStoreIAP::TryDeliverExistingOrder(const std::string& productId, const FailedOrder& order) {
    const bool isAlreadyOwned = Contains(order.details, AppStore::alreadyOwnedDetails);
    if (productId.empty() || !isAlreadyOwned)
        return false;
    // If the purchase fails in the same way while the orders are being fetched, report the failure.
    const bool isFirstAttempt = purchasesRefusedAsOwned.TryAdd(productId, order);
    if (!isFirstAttempt)
        return false;
    Logging::Log("{0}: Trying to deliver already owned product: {1}", logPrefix, productId);
    // Asks the store directly, so this fetch doesn't wait for queued product requests as
    // `FetchPurchases` of this class would.
    AppStore::Current().FetchPurchases();
    return true;
}

void BaseStoreIAP::ReportPurchaseFailure(const std::string& productId, PurchaseFailureReason reason,
                                         const std::string& details) {
    const IAPErrorCode code = GetErrorCode(reason);
    // Blank details, such as those from `PurchaseProduct`, are replaced by a text with the error
    // code, so the message isn't empty.
    const std::string message = IsBlank(details) ? Format("Error code: {0}", code) : details;
    baseIAPDelegate->PurchaseCompletionAction(productId)(/*successful=*/false, code, message);
}

void BaseStoreIAP::OnPurchasesFetched(const std::vector<Order>& pending, const std::vector<Order>& confirmed) {
    // Deliver all unconfirmed orders, including those whose earlier delivery has failed.
    for (const Order& order : pending)
        OnPurchasePending(order);
    // `OnPurchasePending` has removed the products of the pending orders from `purchasesRefusedAsOwned`. The others may
    // have a confirmed order. It can be delivered again, because the server gives the player each order only once.
    for (const auto& [productId, failedOrder] : std::exchange(purchasesRefusedAsOwned, {})) {
        // If A and B were refused and A has a pending order, only B is left here. B is delivered
        // if it has a confirmed order. Otherwise its original failure is reported.
        if (const Order* ownedOrder = FindOrder(confirmed, productId)) {
            Logging::Log("{0}: Delivering already owned confirmed product: {1}", logPrefix, productId);
            // The store has confirmed this order already, so there is no callback to confirm it
            // again.
            Deliver(*ownedOrder, /*confirm=*/nullptr);
        } else {
            LogError("OnPurchasesFetched", "No purchase to deliver for already owned product: " + productId);
            ReportPurchaseFailure(productId, failedOrder.reason, failedOrder.details);
        }
    }
}

void BaseStoreIAP::OnPurchasesFetchFailed(const std::string& reason, const std::string& message) {
    LogError("OnPurchasesFetchFailed",
             Format("Failed to fetch purchases, reason - {0}, message - {1}", reason, message));
    // Without the orders nothing can be delivered for the refused purchases, so their original
    // failures are reported now instead of waiting for the retry.
    for (const auto& [productId, failedOrder] : std::exchange(purchasesRefusedAsOwned, {}))
        ReportPurchaseFailure(productId, failedOrder.reason, failedOrder.details);
    FetchPurchasesLater();
}

} // namespace Nuvo
