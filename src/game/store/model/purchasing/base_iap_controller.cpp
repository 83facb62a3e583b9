/*
 * Passes requests for products, purchases and open orders to a platform delegate, and the outcome
 * of purchases to a UI delegate. `OnCreate` creates both, and `OnUpdate` then dispatches the app
 * store's events. Requests are answered here, without the platform delegate, when billing is known
 * to be unavailable.
 */
#include "game/store/model/purchasing/base_iap_controller.h"

#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "platform/device/app_store.h"
#include "runtime/console.h"

namespace Nuvo {

void BaseIAPUIDelegate::ShowErrorMessage(const std::string& errorMessage) {
    Logging::LogError("{0}: Attempting to show IAP error message.  You should probably subclass BaseIAPUIController "
                      "to actually do something: {1}",
                      Logging::GetLogPrefix(this), errorMessage);
}

void BaseIAPController::OnCreate() {
    SetInstance(this);
    Node().SurviveSceneLoads();
    logPrefix = Logging::GetLogPrefix(this);
    uiController = CreateUIDelegate();
    // Replaces the `UnsupportedIAPDelegate` from the field's initializer, which keeps the pointer
    // from being null until now.
    currentPlatformDelegate = CreatePlatformDelegate();
    currentPlatformDelegate->Initialize();
}

void BaseIAPController::OnUpdate() {
    // Don't dispatch events while the game restarts. The handlers need the stores, which are cleared before this
    // component is destroyed.
    if (HasInstance())
        AppStore::Current().DispatchEvents();
}

void BaseIAPController::RequestProductData(const IAPIdentifiers& iapIdentifiers,
                                           RequestProductDataCompletionHandler completionHandler) {
    Logging::Log("{0}: Requesting IAP product data for {1} products", logPrefix, iapIdentifiers.Length());
    // An empty request is answered at once with an empty list, as is one made when billing is
    // known to be unavailable.
    if (BillingUnavailable() || iapIdentifiers.Length() == 0)
        completionHandler({});
    else
        currentPlatformDelegate->RequestProductData(iapIdentifiers, std::move(completionHandler));
}

void BaseIAPController::DeliverOpenOrders() {
    if (!BillingUnavailable())
        currentPlatformDelegate->DeliverOpenOrders();
}

void BaseIAPController::PurchaseConsumableProduct(const Handle<SceneNode>& caller, const std::string& productId,
                                                  PurchaseCompletionHandler completionHandler) {
    Logging::Log("{0}: Purchase consumable product: {1}", logPrefix, productId);
    // Does nothing, unless a subclass of the UI delegate overrides it.
    uiController->PrePurchase(caller);
    // The purchase may end after this function has returned, so the lambda holds its own copies of
    // the handler and the UI callback.
    const auto complete = [completionHandler, showResult = GetDefaultPurchaseCompleteCallback(caller)](
                              bool successful, ErrorCodes errorCode, const std::string& error) {
        // The caller must learn the result even if it can't be shown to the player.
        RunAndLogErrors(/*context=*/nullptr, [&] { showResult(successful, errorCode, error); });
        completionHandler(successful, errorCode, error);
    };
    // Checked only after `PrePurchase`, so that this path too runs `PostPurchase` through
    // `complete`. The code `NONE` isn't a cancellation, so the player sees the message.
    if (BillingUnavailable())
        complete(/*successful=*/false, ErrorCodes::NONE,
                 LocalizedString("Purchasing is not supported or initialized.  Please try again later."));
    else
        currentPlatformDelegate->PurchaseConsumableProduct(productId, complete);
}

PurchaseCompletionHandler BaseIAPController::GetDefaultPurchaseCompleteCallback(const Handle<SceneNode>& caller) const {
    // Captures the UI delegate itself rather than `this`, so the callback doesn't need the
    // controller when it runs.
    return [caller, ui = uiController](bool successful, ErrorCodes errorCode, const std::string& error) {
        Logging::Log("Purchase Complete Callback: Successful: {0} errorCode: {1} error: {2}", successful, errorCode,
                     error);
        // Does nothing, unless a subclass of the UI delegate overrides it.
        ui->PostPurchase(caller);
        if (!successful && errorCode != ErrorCodes::USER_CANCELLED)
            ui->ShowErrorMessage(error);
    };
}

} // namespace Nuvo
