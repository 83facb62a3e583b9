#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "game/store/model/purchasing/iap_delegate.h"

namespace Nuvo {

/// Shows the player why a purchase has failed. `PrePurchase` and `PostPurchase` run before and after each purchase.
class IIAPUIDelegate {
public:
    virtual ~IIAPUIDelegate() = default;

    virtual void PrePurchase(const Handle<SceneNode>& /*caller*/) {}
    virtual void PostPurchase(const Handle<SceneNode>& /*caller*/) {}
    virtual void ShowErrorMessage(const std::string& errorMessage) = 0;
};

class BaseIAPUIDelegate : public Object, public IIAPUIDelegate {
public:
    /// Only logs the message.
    void ShowErrorMessage(const std::string& errorMessage) override;
};

/// Gives the game access to the app store. It survives scene loads, so a purchase can continue in the next scene.
class BaseIAPController : public SingletonBehaviour<BaseIAPController> {
public:
    using ErrorCodes = IAPErrorCode;

    /// Whether it is known that the player can't buy anything with real money on this device.
    bool BillingUnavailable() const { return currentPlatformDelegate->BillingSupported() == false; }

    /// This and the next function run the completion exactly once, possibly before they return.
    void RequestProductData(const IAPIdentifiers& iapIdentifiers,
                            RequestProductDataCompletionHandler completionHandler);
    void PurchaseConsumableProduct(const Handle<SceneNode>& caller, const std::string& productId,
                                   PurchaseCompletionHandler completionHandler = {});

    /// Delivers the orders that the player has paid for but not received. After a temporary failure, tries again later.
    void DeliverOpenOrders();

    std::vector<Ref<PlatformProduct>> GetProducts() const { return currentPlatformDelegate->GetProducts(); }
    Ref<PlatformProduct> GetProduct(const std::string& id) const { return currentPlatformDelegate->GetProduct(id); }

protected:
    virtual Ref<IIAPDelegate> CreatePlatformDelegate() = 0;
    virtual Ref<IIAPUIDelegate> CreateUIDelegate() { return New<BaseIAPUIDelegate>(); }

    void OnCreate() override;

private:
    void OnUpdate() override;
    /// Returns the callback that runs after a purchase. It shows an error message if the purchase has failed, but not
    /// if the player has cancelled it.
    PurchaseCompletionHandler GetDefaultPurchaseCompleteCallback(const Handle<SceneNode>& caller) const;

    std::string logPrefix;
    Ref<IIAPDelegate> currentPlatformDelegate = New<UnsupportedIAPDelegate>();
    Ref<IIAPUIDelegate> uiController;
};

} // namespace Nuvo
