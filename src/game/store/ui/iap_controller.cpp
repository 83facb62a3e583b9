/*
 * Has the game's server deliver a paid Google order and sorts the outcome into delivered, refused
 * or postponed. Only a delivered order reaches the confirmation handler; the other outcomes report
 * failure through the completion handler and leave the order unconfirmed. Rewards are presented
 * after the purchase has been confirmed and reported. Where no rewards will be shown, the
 * tutorial's reward display flag is cleared so that the tutorial can go on.
 */
#include "game/store/ui/iap_controller.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/common/player_facing_errors.h"
#include "game/store/model/catalogue/store_api.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "net/remote_client_utility.h"
#include "runtime/console.h"
#include "runtime/text.h"

namespace Pellory {

void AndroidNativePurchaseDelegate::DeliverGooglePurchase(const std::string& productId,
                                                          const DictionaryRef& convertedPayload,
                                                          PurchaseCompletionHandler completionHandler,
                                                          ConfirmPendingPurchaseHandler confirmPurchaseHandler) {
    const auto signedData = convertedPayload.Get("json").TryAs<std::string>();
    const auto signature = convertedPayload.Get("signature").TryAs<std::string>();
    // The server request needs both texts. If one is absent, nothing is sent and no later attempt
    // is scheduled here, which is why the message asks for a restart.
    if (!signedData || !signature)
        return FailDelivery(productId,
                            LocalizedString("We couldn't deliver your purchase. Restart the game, and we'll try again. "
                                            "You don't have to buy it again."),
                            completionHandler);

    // The handlers capture copies of the product id and the completion handler, because they can
    // run after this method has returned and its reference parameters are gone.
    const auto onFailure = [=, this](const Value& data, const std::string& message) {
        // A refusal is a final answer, so the player gets the server's message and no new attempt
        // is planned. After any other failure the outcome is unknown, and the order is tried again
        // later.
        if (RemoteClientUtility::IsRefusal(data))
            FailDelivery(productId, RemoteClientUtility::GetErrorMessage(data, message), completionHandler);
        else
            PostponeDelivery(productId, completionHandler);
    };
    const auto onSuccess = [=, this](const Value& answer) {
        // An empty answer doesn't show that the server has delivered the order, so the order must stay open.
        if (!answer.IsDictionary())
            return PostponeDelivery(productId, completionHandler);
        Logging::Log("{0}: Successfully delivered: {1}", logPrefix, productId);
        // Confirmation comes before the history request and the completion handler, and only after
        // a dictionary has arrived. Confirming earlier would close an order that the server might
        // still fail to deliver.
        confirmPurchaseHandler();
        SharedStoreManager::Instance().FetchIAPPurchaseHistory();
        completionHandler(/*successful=*/true, IAPErrorCode::NONE, /*error=*/{});
        // Show the rewards last, and only log errors, so that a failure here can't prevent the confirmation of the
        // order.
        RunAndLogErrors(
            this, [&] { PresentDelivery(productId, *BaseAPI::Convert<Ref<ExternalStorePurchaseResult>>(answer)); });
    };
    AndroidStoreAPI::PurchaseProduct(*signedData, *signature, {this, onSuccess}, {this, onFailure},
                                     /*retry=*/true);
}

void AndroidNativePurchaseDelegate::PresentDelivery(const std::string& productId,
                                                    const ExternalStorePurchaseResult& result) const {
    // For the ids "a" and "b", the details of "b" are looked up while the result still carries the
    // rewards of both. An empty list skips the lookup, since back() is undefined on an empty
    // vector. It ends like an id that isn't in the cache: nothing is presented.
    const std::vector<std::string>& ids = result.productIds;
    Logging::Log("{0}: Finished transaction: {1}.  Products delivered by server: {2}", logPrefix, productId,
                 Join(ids, ", "));
    // The rewards of all delivered products are shown together. The last product decides how.
    if (const auto details = ids.empty() ? nullptr : StoreStore::Instance().allProductDetailsCache.Get(ids.back()))
        StoreService::OnPurchaseRewardPacketReceived(result, *details);
    else
        // No rewards are shown, so the tutorial needn't wait for them.
        TutorialController::SetIsRewardDisplayOpen(false);
}

void AndroidNativePurchaseDelegate::FailDelivery(const std::string& productId, const std::string& message,
                                                 const PurchaseCompletionHandler& completionHandler) const {
    Logging::LogError("{0}: Failed to deliver purchase of {1}: {2}", logPrefix, productId, message);
    // The error code is NONE here just as it is after a success, so a receiver must check the flag
    // and the message to recognise a failure.
    completionHandler(/*successful=*/false, IAPErrorCode::NONE, message);
    TutorialController::SetIsRewardDisplayOpen(false);
}

void AndroidNativePurchaseDelegate::PostponeDelivery(const std::string& productId,
                                                     const PurchaseCompletionHandler& completionHandler) {
    // The later attempt is scheduled before the failure is reported. The order hasn't been
    // confirmed on the paths that lead here.
    DeliverOpenOrdersLater();
    FailDelivery(
        productId,
        LocalizedString(
            "The game can't reach its server right now. You'll get your purchase when the connection is back."),
        completionHandler);
}

void IAPUIDelegate::ShowErrorMessage(const std::string& errorMessage) {
    ShowErrorMessageToPlayer(errorMessage);
}

void IAPUIDelegate::ShowRewardAnimations(const ExternalStorePurchaseResult& purchaseResult) {
    if (purchaseResult.collectedRewards.empty())
        TutorialController::SetIsRewardDisplayOpen(false);
}

// Only the controller is registered by type, because it creates both delegates itself.
const Registration iapController([](TypeRegistry& types) { types.Add<IAPController>(); });

} // namespace Pellory
