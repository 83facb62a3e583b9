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
    /// A JSON object, whose "payload" is the text that proves the payment.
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
    /// Between them, these two answer for every product of a fetch.
    virtual void OnProductsFetched(const std::vector<Ref<PlatformProduct>>& products) = 0;
    virtual void OnProductsFetchFailed(const std::vector<ProductDefinition>& failed, const std::string& reason) = 0;
    virtual void OnPurchasePending(const Order& order) = 0;
    virtual void OnPurchaseConfirmed(const Order& order, const std::optional<FailedOrder>& failure) = 0;
    virtual void OnPurchaseDeferred(const ProductDefinition& product) = 0;
    virtual void OnPurchaseFailed(const FailedOrder& order) = 0;
    virtual void OnPurchasesFetched(const std::vector<Order>& pending, const std::vector<Order>& confirmed) = 0;
    virtual void OnPurchasesFetchFailed(const std::string& reason, const std::string& message) = 0;
};

/// The local stand-in for the platform's app store, which sells for pretend money. An order stays in the data folder
/// until it is confirmed. Every answer waits for `DispatchEvents`, and so does word of an order that could not be read
/// or saved. A new one is current for as long as it lives. Main thread only.
class AppStore {
public:
    /// In the details of a purchase that is refused because an earlier order of the product still stands.
    static constexpr const char* alreadyOwned = "Google BillingResponseCode = ItemAlreadyOwned";

    enum class Outage { None, Passing, Lasting };

    AppStore();
    AppStore(const AppStore&) = delete;
    AppStore& operator=(const AppStore&) = delete;
    ~AppStore();

    static AppStore& Current();

    /// Begins afresh, as a launch does: only the orders remain.
    void InitializeServices(const std::string& environment, Callback<void(bool success)> onDone);
    void Connect(const Handle<IAppStoreListener>& newListener);
    void DispatchEvents();

    void FetchProducts(const std::vector<ProductDefinition>& definitions);
    /// Those that have been fetched.
    const Dictionary<std::string, Ref<PlatformProduct>>& Products() const { return products; }

    void Purchase(const Ref<PlatformProduct>& product);
    /// A consumable is used up by this, and can be bought again.
    void Confirm(const Order& order);
    /// First offers as pending the unconfirmed orders of earlier launches.
    void FetchPurchases();
    std::vector<Order> UnconfirmedOrders() const { return LoadOrders(false); }

    /// Ends the purchase that `needsApproval` has held back.
    void DecideApproval(bool approved);

    bool servicesStart = true;
    Outage outage = Outage::None;
    /// What is named neither here nor in `data/server/prices.json` has the standard price.
    Dictionary<std::string, ProductPrice> prices;
    ProductPrice standardPrice{"$4.99", 4.99, "USD"};
    /// The ids that fail to be fetched.
    HashSet<std::string> unlisted;
    /// The next purchase fails, or is cancelled, for this reason.
    std::optional<PurchaseFailureReason> nextFailure;
    bool needsApproval = false;
    /// Receipts come out unreadable.
    bool garblesReceipts = false;

private:
    template <class Method, class... Args>
    void Tell(Method method, Args... arguments);

    ProductPrice PriceOf(const std::string& productId) const;
    void StartPurchase(const Ref<PlatformProduct>& product);
    void Sell(const Ref<PlatformProduct>& product);
    void MarkConfirmed(const Order& order);
    void OfferOrders();
    std::vector<Order> LoadOrders(bool confirmed) const;
    Order ToOrder(const std::string& orderId, const Value& record) const;

    AppStore* previous;
    std::string environment;
    Handle<IAppStoreListener> listener;
    std::vector<Callback<>> events;
    Dictionary<std::string, Ref<PlatformProduct>> products;
    HashSet<std::string> offeredOrderIds;
    Ref<PlatformProduct> awaitingApproval;
};

} // namespace Engine
