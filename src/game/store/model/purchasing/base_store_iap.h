#pragma once

#include "game/store/model/purchasing/iap_types.h"
#include "platform/device/app_store.h"

#include <deque>

namespace Nuvo {

class BaseIAPDelegate;

/// The flow over the app store: it connects at the first request, fetches for one request at a time, and hands paid
/// orders to its delegate. Every request is answered once, whatever fails.
class BaseStoreIAP : public Object, public IAppStoreListener {
public:
    enum class ServiceState { notInitialized, initializing, initialized };

    explicit BaseStoreIAP(BaseIAPDelegate& delegate);

    static IAPErrorCode GetErrorCode(PurchaseFailureReason reason);

    bool PlatformServicesInitialized() const { return platformServicesState == ServiceState::initialized; }

    void FetchAdditionalProduts(const IAPIdentifiers& iapIdentifiers, RequestProductDataCompletionHandler handler);
    /// Has the store offer the orders that were never confirmed, after all product requests. Tries until it answers.
    void FetchPurchases();
    /// The same in a minute.
    void FetchPurchasesLater();
    void PurchaseProduct(const std::string& productId);
    std::vector<Ref<PlatformProduct>> GetProducts() const { return AppStore::Current().Products().Values(); }
    Ref<PlatformProduct> GetProduct(const std::string& productId) const;

private:
    struct ProductRequest {
        IAPIdentifiers identifiers;
        RequestProductDataCompletionHandler productListReceivedAction;
    };

    static bool IsProductValid(const Ref<PlatformProduct>& product) { return product && product->price; }
    static void LogError(const std::string& step, const std::string& message);

    void InitializePlatformServices();
    void OnPlatformServicesInitialization(bool success);
    /// Takes the next step towards answering the oldest request.
    void ServeRequests();
    void ConnectToStore();
    void FailRequests();
    void FetchProducts();
    std::vector<ProductDefinition> GetProductsFromIdentifiers(const IAPIdentifiers& identifiers) const;
    void CompleteActiveFetchIfDone();
    void DeliverFetchedProducts(const ProductRequest& request) const;

    void Deliver(const Order& order, ConfirmPendingPurchaseHandler confirm);
    static std::string GetPayload(const std::string& receipt);
    /// False when the failure is not one to recover from.
    bool TryRecoverAlreadyOwned(const std::string& productId, const FailedOrder& order);
    void ReportPurchaseFailure(const std::string& productId, PurchaseFailureReason reason, const std::string& details);

    void OnStoreConnected() override;
    void OnStoreDisconnected(const std::string& message, bool isRetryable) override;
    void OnProductsFetched(const std::vector<Ref<PlatformProduct>>& products) override;
    void OnProductsFetchFailed(const std::vector<ProductDefinition>& failed, const std::string& reason) override;
    void OnPurchasePending(const Order& order) override;
    void OnPurchaseConfirmed(const Order& order, const std::optional<FailedOrder>& failure) override;
    void OnPurchaseDeferred(const ProductDefinition& product) override;
    void OnPurchaseFailed(const FailedOrder& order) override;
    void OnPurchasesFetched(const std::vector<Order>& pending, const std::vector<Order>& confirmed) override;
    void OnPurchasesFetchFailed(const std::string& reason, const std::string& message) override;

    Handle<BaseIAPDelegate> baseIAPDelegate;
    ServiceState platformServicesState = ServiceState::notInitialized;
    ServiceState purchasingState = ServiceState::notInitialized;
    /// While `isFetchingProducts`, the first is the one being fetched.
    std::deque<ProductRequest> productsToFetch;
    bool isFetchingProducts = false;
    HashSet<std::string> pendingFetchProductIds;
    bool fetchPurchasesWhenProductsReady = false;
    /// Purchases refused as already owned, which wait for the player's orders to be fetched.
    Dictionary<std::string, FailedOrder> alreadyOwnedRecoveries;
    std::string purchasingProductId;
};

} // namespace Nuvo
