#pragma once

#include "game/store/model/purchasing/iap_types.h"
#include "runtime/hash_set.h"
#include "runtime/value.h"

namespace Nuvo {

class BaseStoreIAP;

/// One platform's way of selling.
class IIAPDelegate {
public:
    virtual ~IIAPDelegate() = default;

    /// Nothing while that is not known.
    virtual std::optional<bool> BillingSupported() const = 0;
    virtual void Initialize() = 0;
    virtual void RequestProductData(const IAPIdentifiers& iapIdentifiers,
                                    RequestProductDataCompletionHandler completionHandler) = 0;
    virtual void DeliverOldOrders() = 0;
    virtual void PurchaseConsumableProduct(const std::string& productId,
                                           PurchaseCompletionHandler completionHandler) = 0;
    /// Those fetched so far.
    virtual std::vector<Ref<PlatformProduct>> GetProducts() const = 0;
    virtual Ref<PlatformProduct> GetProduct(const std::string& productId) const = 0;
};

/// For a platform without billing. The controller answers in its place.
class UnsupportedIAPDelegate : public Object, public IIAPDelegate {
public:
    std::optional<bool> BillingSupported() const override { return false; }
    void Initialize() override {}
    void RequestProductData(const IAPIdentifiers&, RequestProductDataCompletionHandler) override {}
    void DeliverOldOrders() override {}
    void PurchaseConsumableProduct(const std::string&, PurchaseCompletionHandler) override {}
    std::vector<Ref<PlatformProduct>> GetProducts() const override { return {}; }
    Ref<PlatformProduct> GetProduct(const std::string&) const override { return nullptr; }
};

/// Sells through the app store, one purchase at a time, and leaves the delivery of paid orders to a subclass.
class BaseIAPDelegate : public Object, public IIAPDelegate {
public:
    std::optional<bool> BillingSupported() const override { return billingSupported; }
    void SetBillingSupported(bool isSupported) { billingSupported = isSupported; }

    void Initialize() override;
    void RequestProductData(const IAPIdentifiers& iapIdentifiers,
                            RequestProductDataCompletionHandler completionHandler) override;
    void DeliverOldOrders() override;
    /// Fails while another is in flight, which it is until its completion has returned.
    void PurchaseConsumableProduct(const std::string& productId, PurchaseCompletionHandler completionHandler) override;
    std::vector<Ref<PlatformProduct>> GetProducts() const override;
    Ref<PlatformProduct> GetProduct(const std::string& productId) const override;

    bool IsInPurchase() const { return purchase != nullptr; }
    /// Ends the purchase in flight, once. Unset unless that is of this product: an order may be an old one.
    PurchaseCompletionHandler PurchaseCompletionAction(const std::string& productId);

    /// `payload` proves the payment.
    virtual void ProcessDeliverPurchase(const std::string& productId, const std::string& payload,
                                        ConfirmPendingPurchaseHandler confirmPurchaseHandler) = 0;

protected:
    /// For an order that could not be delivered just now.
    void DeliverOldOrdersLater();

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
    /// An order that is still being delivered is not delivered again: a purchase that led to it waits for the end.
    void ProcessDeliverPurchase(const std::string& productId, const std::string& payload,
                                ConfirmPendingPurchaseHandler confirmPurchaseHandler) override;

protected:
    /// The payload is empty when it could not be read.
    virtual void DeliverGooglePurchase(const std::string& productId, const ValueDictionary& convertedPayload,
                                       PurchaseCompletionHandler completionHandler,
                                       ConfirmPendingPurchaseHandler confirmPurchaseHandler) = 0;

private:
    /// By the payload that proves the payment.
    HashSet<std::string> ordersInDelivery;
};

} // namespace Nuvo
