#pragma once

#include "game/store/model/purchasing/iap_types.h"
#include "platform/device/app_store.h"

#include <deque>

namespace Nuvo {

class BaseIAPDelegate;

/// Communicates with the app store: fetches products and orders, starts purchases, and passes paid orders to its
/// delegate.
class BaseStoreIAP : public Object, public IAppStoreListener {
public:
    enum class ServiceState { notInitialized, initializing, initialized };

    explicit BaseStoreIAP(BaseIAPDelegate& delegate);

    static IAPErrorCode GetErrorCode(PurchaseFailureReason reason);

    bool PlatformServicesInitialized() const { return platformServicesState == ServiceState::initialized; }

    void FetchAdditionalProduts(const IAPIdentifiers& iapIdentifiers, RequestProductDataCompletionHandler handler);
    /// Fetches the player's orders, and delivers those that were never confirmed. Requests for products are served
    /// first. After a temporary failure, tries again later.
    void FetchPurchases();
    /// Fetches the player's orders after 60 seconds, or as soon as the client has fetched products, if that happens
    /// earlier.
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
    /// Takes the next step for the waiting requests: starts the platform's services, connects to the app store, or
    /// fetches products or orders.
    void ServeRequests();
    void ConnectToStore();
    void FailRequests();
    void FetchProducts();
    std::vector<ProductDefinition> GetProductsToFetch(const IAPIdentifiers& identifiers) const;
    void CompleteActiveFetchIfDone();
    void DeliverFetchedProducts(const ProductRequest& request) const;

    void Deliver(const Order& order, ConfirmPendingPurchaseHandler confirm);
    static std::string GetPayload(const std::string& receipt);
    /// Handles a purchase that has failed because the player already owns the product: fetches the player's orders, to
    /// deliver the existing one. Returns false if the purchase has failed for another reason, or if the orders are
    /// already being fetched for this product.
    bool TryDeliverExistingOrder(const std::string& productId, const FailedOrder& order);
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
    ServiceState storeConnection = ServiceState::notInitialized;
    /// The waiting requests for products. While `isFetchingProducts` is true, the first one is being served.
    std::deque<ProductRequest> productRequests;
    bool isFetchingProducts = false;
    HashSet<std::string> pendingFetchProductIds;
    bool fetchPurchasesWhenProductsReady = false;
    /// Maps product ids to purchases that have failed because the player already owns the product. They wait until the
    /// player's orders have been fetched.
    Dictionary<std::string, FailedOrder> purchasesRefusedAsOwned;
    std::string purchasingProductId;
};

} // namespace Nuvo
