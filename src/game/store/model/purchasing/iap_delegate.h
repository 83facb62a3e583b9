#pragma once

#include "game/store/model/purchasing/iap_types.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {

class BaseStoreIAP;

/// Sells products through the app store of one platform.
class IIAPDelegate {
public:
    virtual ~IIAPDelegate() = default;

    /// Returns false if it is known that the player can't buy anything on this device. Null if this isn't known.
    virtual std::optional<bool> BillingSupported() const = 0;
    virtual void Initialize() = 0;
    virtual void RequestProductData(const IAPIdentifiers& iapIdentifiers,
                                    RequestProductDataCompletionHandler completionHandler) = 0;
    virtual void DeliverOpenOrders() = 0;
    virtual void PurchaseConsumableProduct(const std::string& productId,
                                           PurchaseCompletionHandler completionHandler) = 0;
    /// Returns the products that have been fetched so far.
    virtual std::vector<Ref<PlatformProduct>> GetProducts() const = 0;
    virtual Ref<PlatformProduct> GetProduct(const std::string& productId) const = 0;
};

/// A delegate that can't sell anything. `BaseIAPController` uses it until it has created the platform's delegate.
class UnsupportedIAPDelegate : public Object, public IIAPDelegate {
public:
    std::optional<bool> BillingSupported() const override { return false; }
    void Initialize() override {}
    void RequestProductData(const IAPIdentifiers&, RequestProductDataCompletionHandler) override {}
    void DeliverOpenOrders() override {}
    void PurchaseConsumableProduct(const std::string&, PurchaseCompletionHandler) override {}
    std::vector<Ref<PlatformProduct>> GetProducts() const override { return {}; }
    Ref<PlatformProduct> GetProduct(const std::string&) const override { return nullptr; }
};

/// Sells products through the app store, one at a time. Subclasses deliver the paid orders.
class BaseIAPDelegate : public Object, public IIAPDelegate {
public:
    std::optional<bool> BillingSupported() const override { return billingSupported; }
    void SetBillingSupported(bool isSupported) { billingSupported = isSupported; }

    void Initialize() override;
    void RequestProductData(const IAPIdentifiers& iapIdentifiers,
                            RequestProductDataCompletionHandler completionHandler) override;
    void DeliverOpenOrders() override;
    /// Buys a product. Fails if another purchase is still running. A purchase runs until its completion handler has
    /// returned.
    void PurchaseConsumableProduct(const std::string& productId, PurchaseCompletionHandler completionHandler) override;
    std::vector<Ref<PlatformProduct>> GetProducts() const override;
    Ref<PlatformProduct> GetProduct(const std::string& productId) const override;

    bool IsInPurchase() const { return purchase != nullptr; }
    /// Returns the handler that ends the running purchase of this product. The handler does nothing if there is no such
    /// purchase, for example for an order from an earlier launch.
    PurchaseCompletionHandler PurchaseCompletionAction(const std::string& productId);

    /// Delivers a paid order. `payload` is the proof of the payment.
    virtual void ProcessDeliverPurchase(const std::string& productId, const std::string& payload,
                                        ConfirmPendingPurchaseHandler confirmPurchaseHandler) = 0;

protected:
    /// Schedules another attempt to deliver the unconfirmed orders. Call this if an order could not be delivered.
    void DeliverOpenOrdersLater();

    std::string logPrefix;

private:
    struct Purchase : Object {
        std::string productId;
        PurchaseCompletionHandler completion;
    };

    std::optional<bool> billingSupported;
    Ref<Purchase> purchase;
    Ref<BaseStoreIAP> baseStoreIAP;
};

class AndroidIAPDelegate : public BaseIAPDelegate {
public:
    /// Delivers the order, unless its delivery is already running. If the player is buying this product, the purchase
    /// ends together with the delivery.
    void ProcessDeliverPurchase(const std::string& productId, const std::string& payload,
                                ConfirmPendingPurchaseHandler confirmPurchaseHandler) override;

protected:
    /// Gives the player the product that they have paid for. `convertedPayload` is the proof of the payment, parsed
    /// from JSON. It is empty if the proof isn't a JSON object.
    virtual void DeliverGooglePurchase(const std::string& productId, const DictionaryRef& convertedPayload,
                                       PurchaseCompletionHandler completionHandler,
                                       ConfirmPendingPurchaseHandler confirmPurchaseHandler) = 0;

private:
    /// The payloads of the orders that are being delivered.
    HashSet<std::string> ordersInDelivery;
};

} // namespace Nuvo
