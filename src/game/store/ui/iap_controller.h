#pragma once

#include "game/store/model/purchasing/base_iap_controller.h"

namespace Pellory {

struct ExternalStorePurchaseResult;

/// Has the game's server deliver each paid order, and confirms the order only after that.
class AndroidNativePurchaseDelegate : public AndroidIAPDelegate {
protected:
    void DeliverGooglePurchase(const std::string& productId, const ValueDictionary& convertedPayload,
                               PurchaseCompletionHandler completionHandler,
                               ConfirmPendingPurchaseHandler confirmPurchaseHandler) override;

private:
    void PresentDelivery(const std::string& productId, const ExternalStorePurchaseResult& result) const;
    void FailDelivery(const std::string& productId, const std::string& message,
                      const PurchaseCompletionHandler& completionHandler) const;
    /// Nobody refused it: it is tried again until somebody answers.
    void PostponeDelivery(const std::string& productId, const PurchaseCompletionHandler& completionHandler);
};

class IAPUIDelegate : public Object, public IIAPUIDelegate {
public:
    void ShowErrorMessage(const std::string& errorMessage) override;
    /// Lets the tutorial go on when there is nothing to show.
    static void ShowRewardAnimations(const ExternalStorePurchaseResult& purchaseResult);
};

/// Stands in the first scene.
class IAPController : public BaseIAPController {
protected:
    Ref<IIAPDelegate> CreatePlatformDelegate() override { return New<AndroidNativePurchaseDelegate>(); }
    Ref<IIAPUIDelegate> CreateUIDelegate() override { return New<IAPUIDelegate>(); }
};

} // namespace Pellory
