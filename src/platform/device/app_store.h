#pragma once

#include "platform/device/platform_product.h"
#include "runtime/callback.h"
#include "runtime/dictionary.h"
#include "runtime/hash_set.h"

namespace Engine {

class Value;

NAMED_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable, SignatureInvalid,
           UserCancelled, PaymentDeclined, DuplicateTransaction, ValidationFailure, StoreNotConnected, PurchaseMissing,
           Unknown, UserNotAuthenticated, NotSupported, OrderCancelled, OrderStateChanged);

/// A purchase that has been paid for.
struct Order {
    std::string orderId;
    Ref<PlatformProduct> product;
    /// A JSON object. Its member "payload" is a text that proves the payment.
    std::string receipt;
};

struct FailedOrder {
    Ref<PlatformProduct> product;
    PurchaseFailureReason reason = PurchaseFailureReason::Unknown;
    std::string details;
};

class IAppStoreListener {
public:
    virtual ~IAppStoreListener() = default;

    virtual void OnStoreConnected() = 0;
    virtual void OnStoreDisconnected(const std::string& message, bool isRetryable) = 0;
    /// Each product from `FetchProducts` is passed either to this or to the next function.
    virtual void OnProductsFetched(const std::vector<Ref<PlatformProduct>>& products) = 0;
    virtual void OnProductsFetchFailed(const std::vector<ProductDefinition>& failed, const std::string& reason) = 0;
    virtual void OnPurchasePending(const Order& order) = 0;
    virtual void OnPurchaseConfirmed(const Order& order, const std::optional<FailedOrder>& failure) = 0;
    virtual void OnPurchaseDeferred(const ProductDefinition& product) = 0;
    virtual void OnPurchaseFailed(const FailedOrder& order) = 0;
    virtual void OnPurchasesFetched(const std::vector<Order>& pending, const std::vector<Order>& confirmed) = 0;
    virtual void OnPurchasesFetchFailed(const std::string& reason, const std::string& message) = 0;
};

/// A local stand-in for the platform's app store, in which nothing costs real money. The orders are saved in the data
/// folder.
///
/// The listener is notified in `DispatchEvents`. This includes errors, such as an order that can't be saved. A new
/// `AppStore` replaces the current one for as long as it exists. Only for the main thread.
class AppStore {
public:
    /// The value of `FailedOrder::details` if a purchase fails because the player already has an order for the product.
    static constexpr const char* alreadyOwnedDetails = "Google BillingResponseCode = ItemAlreadyOwned";

    enum class Outage { None, Temporary, Lasting };

    AppStore();
    AppStore(const AppStore&) = delete;
    AppStore& operator=(const AppStore&) = delete;
    ~AppStore();

    static AppStore& Current();

    /// Resets the app store, as if the game were launched again. The saved orders and the public fields stay as they
    /// are.
    void InitializeServices(const std::string& environment, Callback<void(bool success)> onDone);
    void Connect(const Handle<IAppStoreListener>& newListener);
    void DispatchEvents();

    void FetchProducts(const std::vector<ProductDefinition>& definitions);
    /// Returns all products that were fetched. The keys are their ids.
    const Dictionary<std::string, Ref<PlatformProduct>>& Products() const { return products; }

    void Purchase(const Ref<PlatformProduct>& product);
    /// Confirms that an order was delivered. After that, a consumable product can be bought again.
    void Confirm(const Order& order);
    /// Fetches all orders. Before that, passes each unconfirmed order to `OnPurchasePending`, unless this has already
    /// happened since the launch.
    void FetchPurchases();
    std::vector<Order> UnconfirmedOrders() const { return LoadOrders(/*confirmed=*/false); }

    /// Approves or refuses the purchase that is waiting because of `needsApproval`.
    void DecideApproval(bool approved);

    bool canServicesStart = true;
    Outage outage = Outage::None;
    /// Maps product ids to prices. All other products have the price from `data/server/prices.json`, or else
    /// `standardPrice`.
    Dictionary<std::string, ProductPrice> prices;
    ProductPrice standardPrice{"$4.99", 4.99, "USD"};
    /// The ids of products that can't be fetched.
    HashSet<std::string> unlisted;
    /// If this is set, the next purchase fails for this reason.
    std::optional<PurchaseFailureReason> nextFailure;
    bool needsApproval = false;
    /// Whether orders get invalid receipts. Tests use this to check how the game reacts.
    bool garblesReceipts = false;

private:
    template <class Method, class... Args>
    void NotifyListener(Method method, Args... arguments);

    ProductPrice PriceOf(const std::string& productId) const;
    void StartPurchase(const Ref<PlatformProduct>& product);
    void Sell(const Ref<PlatformProduct>& product);
    void MarkConfirmed(const Order& order);
    void ReportOrders();
    std::vector<Order> LoadOrders(bool confirmed) const;
    Order ToOrder(const std::string& orderId, const Value& record) const;

    AppStore* previous;
    std::string environment;
    Handle<IAppStoreListener> listener;
    std::vector<Callback<>> queuedCallbacks;
    Dictionary<std::string, Ref<PlatformProduct>> products;
    HashSet<std::string> reportedOrderIds;
    Ref<PlatformProduct> productAwaitingApproval;
};

} // namespace Engine
