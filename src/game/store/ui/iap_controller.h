#pragma once

#include "game/store/model/purchasing/base_iap_controller.h"

namespace Pellory {

struct ExternalStorePurchaseResult;

/// Asks the game's server to deliver paid orders. Confirms an order to the app store only after the delivery.
class AndroidNativePurchaseDelegate : public AndroidIAPDelegate {
protected:
    void DeliverGooglePurchase(const std::string& productId, const DictionaryRef& convertedPayload,
                               PurchaseCompletionHandler completionHandler,
                               ConfirmPendingPurchaseHandler confirmPurchaseHandler) override;

private:
    void PresentDelivery(const std::string& productId, const ExternalStorePurchaseResult& result) const;
    void FailDelivery(const std::string& productId, const std::string& message,
                      const PurchaseCompletionHandler& completionHandler) const;
    /// Reports that the delivery has failed, and tries it again later. This is for orders that the server has neither
    /// delivered nor refused.
    void PostponeDelivery(const std::string& productId, const PurchaseCompletionHandler& completionHandler);
};

class IAPUIDelegate : public Object, public IIAPUIDelegate {
public:
    void ShowErrorMessage(const std::string& errorMessage) override;
    /// Resumes the tutorial if the purchase has given the player no rewards. Otherwise does nothing, because the
    /// tutorial resumes by itself after the rewards have been shown.
    static void ShowRewardAnimations(const ExternalStorePurchaseResult& purchaseResult);
};

/// The component through which the game uses the app store. It is part of the first scene.
class IAPController : public BaseIAPController {
protected:
    Ref<IIAPDelegate> CreatePlatformDelegate() override { return New<AndroidNativePurchaseDelegate>(); }
    Ref<IIAPUIDelegate> CreateUIDelegate() override { return New<IAPUIDelegate>(); }
};

} // namespace Pellory
