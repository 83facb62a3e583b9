#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/store/model/purchasing/iap_delegate.h"

namespace Nuvo {

/// What the player sees around a purchase.
class IIAPUIDelegate {
public:
    virtual ~IIAPUIDelegate() = default;

    virtual void PrePurchase(const Handle<SceneNode>& /*caller*/) {}
    virtual void PostPurchase(const Handle<SceneNode>& /*caller*/) {}
    virtual void ShowErrorMessage(const std::string& errorMessage) = 0;
};

class BaseIAPUIDelegate : public Object, public IIAPUIDelegate {
public:
    /// Only logs it.
    void ShowErrorMessage(const std::string& errorMessage) override;
};

/// The one entry to the app store. It survives scene loads, so that a purchase may.
class BaseIAPController : public SingletonBehaviour<BaseIAPController> {
public:
    using ErrorCodes = IAPErrorCode;

    /// Only when that is known.
    bool BillingUnavailable() const { return currentPlatformDelegate->BillingSupported() == false; }

    /// Both complete exactly once, perhaps inside the call.
    void RequestProductData(const IAPIdentifiers& iapIdentifiers,
                            RequestProductDataCompletionHandler completionHandler);
    void PurchaseConsumableProduct(const Handle<SceneNode>& caller, const std::string& productId,
                                   PurchaseCompletionHandler completionHandler = {});

    /// Asks the app store for the orders that earlier launches paid for and could not deliver, until it answers.
    void DeliverOldOrders();

    std::vector<Ref<PlatformProduct>> GetProducts() const { return currentPlatformDelegate->GetProducts(); }
    Ref<PlatformProduct> GetProduct(const std::string& id) const { return currentPlatformDelegate->GetProduct(id); }

protected:
    virtual Ref<IIAPDelegate> CreatePlatformDelegate() = 0;
    virtual Ref<IIAPUIDelegate> CreateUIDelegate() { return New<BaseIAPUIDelegate>(); }

    void OnCreate() override;

private:
    void OnUpdate() override;
    /// Shows the error, unless the player cancelled.
    PurchaseCompletionHandler GetDefaultPurchaseCompleteCallback(const Handle<SceneNode>& caller) const;

    std::string logPrefix;
    Ref<IIAPDelegate> currentPlatformDelegate = New<UnsupportedIAPDelegate>();
    Ref<IIAPUIDelegate> uiController;
};

} // namespace Nuvo
