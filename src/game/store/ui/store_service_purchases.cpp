/*
 * Starts purchases and presents what they bring. `BuyProduct` sends a local product to
 * `PurchaseAPI` and an app store product to `BaseIAPController`, and the result comes back through
 * the callbacks of the caller. `BuyProductAfterCooldownSpedup` is a guarded way into `BuyProduct`
 * for free products. Once a packet of rewards is there, `OnPurchaseRewardPacketReceived` turns it
 * into one list, reveals that list or falls back to toasts, and then informs the tutorial.
 */
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/boot/pellory_application.h"
#include "game/common/player_facing_errors.h"
#include "game/common/records/cost.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/stores/config_store.h"
#include "game/research/records/user_requirement.h"
#include "game/store/model/abstract_product_details_extension.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/catalogue/store_api.h"
#include "game/store/model/catalogue/store_service.h"
#include "game/store/model/purchasing/base_iap_controller.h"
#include "game/store/ui/offers/store_highlight_controller.h"
#include "game/story/ui/tutorial/tutorial_controller.h"
#include "net/remote_client_configuration.h"
// The functions of `StoreService` that buy a product and show its rewards.

namespace Pellory {
namespace {

const LocalizedString productUnavailableText = "This product is not available right now. Please try again later.";
const LocalizedString purchasingDisabledText = "Purchasing is currently disabled. Please try again later.";
// {0} is the amount and {1} the name from the reward's detail, so 3 of "Gem" gives "You got 3
// Gem."
const LocalizedString rewardToastText = "You got {0} {1}.";

} // namespace

void StoreService::BuyProduct(const Handle<SceneNode>& caller, const Ref<AbstractProductDetails>& productDetails,
                              LocalProductCallback localProductCallback, IapProductCallback iapProductCallback,
                              Completion<> failureCallback, int64_t amount) {
    // The kind of product decides everything below: which setting must allow the purchase, which
    // service handles it and which callback reports success.
    const bool isLocal = AbstractProductDetailsExtension::IsLocalProduct(productDetails);
    // The app store sells only one piece at a time.
    if (amount > 1 && !isLocal)
        return failureCallback();
    // Runs after the check of the amount, so an unsupported product throws with an amount of 1,
    // but with an amount of 2 it has already ended in `failureCallback`.
    if (!isLocal && !productDetails.Is<AppStoreProductDetails>())
        throw NotImplementedError("Product purchase not supported");

    const ConfigStore& config = ConfigStore::Instance();
    const bool canPurchase = isLocal ? config.StorePointsPurchasesEnabled() : config.StoreIapPurchasesEnabled();
    if (!canPurchase) {
        // The text depends on the server's `IAPEnabled` flag, not on which of the two settings has
        // refused the purchase. If the flag is set, the player reads that the product is
        // unavailable, otherwise that purchasing is disabled.
        const bool serverDecides = PelloryApplication::Instance().ServerConfiguration()->IAPEnabled;
        ShowErrorMessageToPlayer(serverDecides ? productUnavailableText : purchasingDisabledText);
        failureCallback();
    } else if (isLocal) {
        // Drops the error details, since `failureCallback` takes no arguments. The callback is
        // captured by value because the failure may be reported after `BuyProduct` has returned.
        const auto onFailure = [failureCallback](const Value&, const std::string&) { failureCallback(); };
        PurchaseAPI::BuyLocalStoreProduct(productDetails->productId, amount, localProductCallback,
                                          GetPlayerFacingFailureCallback(onFailure), /*retry=*/false);
    } else {
        // After a purchase for real money, only `iapProductCallback` runs, even if the purchase has failed.
        BaseIAPController::Instance().PurchaseConsumableProduct(
            caller, productDetails->productId, [iapProductCallback](bool successful, IAPErrorCode, const std::string&) {
                iapProductCallback(successful);
            });
    }
}

// Returns false without running any callback if the purchase isn't attempted, so the caller has to
// handle that case itself. True only means that `BuyProduct` was called; the purchase can still
// fail and report this through the callbacks.
bool StoreService::BuyProductAfterCooldownSpedup(const Handle<SceneNode>& caller, int64_t purchaseCooldownId,
                                                 LocalProductCallback localProductCallback,
                                                 IapProductCallback iapProductCallback, Completion<> failureCallback) {
    // Null if the id leads to no product or to one that isn't local.
    const auto product = GetProductDetailsFromProductCooldownId(purchaseCooldownId).As<LocalStoreProductDetails>();
    // The player isn't asked before this purchase, so the product must be free. The server gives a free product a cost
    // with the amount 0.
    const bool isFree = product && !product->costs.empty() && CostExtension::IsFree(*product->costs.front());
    // `isFree` must be tested first: it is false for a null product, which keeps the cooldown
    // check from dereferencing null. A product without costs doesn't count as free either.
    if (!isFree || AbstractPromoProductDetailsExtension::IsInCooldown(*product))
        return false;
    BuyProduct(caller, product, localProductCallback, iapProductCallback, failureCallback);
    return true;
}

void StoreService::OnPurchaseRewardPacketReceived(const RewardCollectingPacket& data,
                                                  const AbstractProductDetails& productDetails,
                                                  const Handle<SceneNode>& rewardBurstOrigin) {
    // This merged list serves the reveal, the toasts and the tutorial triggers alike, so added
    // requirements appear in all three.
    const std::vector<Ref<Reward>> rewards = GetRewardsFromRewardPacket(data);
    const auto context = New<SequentialRewardRevealContext>(productDetails.style, rewardBurstOrigin);
    // The tutorial's flag is static and is set even without an instance, whereas the highlight
    // controller is informed only if it exists.
    const auto setIsDisplayOpen = [](bool open) {
        TutorialController::SetIsRewardDisplayOpen(open);
        if (StoreHighlightController* highlights = StoreHighlightController::TryInstance())
            highlights->SetIsRewardDisplayOpen(open);
    };
    // Sets this before the reveal, because some reveals are already over when `RevealRewards` returns.
    setIsDisplayOpen(true);
    const bool isRevealed = RewardService::RevealRewards(rewards, productDetails.rewardRevealType, context,
                                                         [=] { setIsDisplayOpen(false); });
    // Nothing is on display in this case, so the flag is reset here, and toasts tell the player
    // about the rewards instead.
    if (!isRevealed) {
        setIsDisplayOpen(false);
        ShowRewardToast(rewards);
    }
    // Adds one trigger per reward, whether it was revealed or shown as a toast. Two rewards of the
    // same type add two triggers.
    if (TutorialController* tutorial = TutorialController::TryInstance()) {
        for (const Ref<Reward>& reward : rewards)
            tutorial->AddTrigger(New<IntTutorialTrigger>(TutorialTriggerType::STORE_PURCHASE_TRIGGER,
                                                         static_cast<int>(reward->rewardType)));
    }
}

// Returns the collected rewards in their order, followed by the displayable requirements that
// aren't among them. With requirement 7 collected and user requirements 7 and 9, only 9 is
// appended.
std::vector<Ref<Reward>> StoreService::GetRewardsFromRewardPacket(const RewardCollectingPacket& data) {
    const IRewardDetailFactory& requirementDetails = RewardService::GetRewardTypeDetailFactory(RewardType::REQUIREMENT);
    // A copy, so the packet stays unchanged and the search below still runs over the collected
    // rewards alone.
    std::vector<Ref<Reward>> rewards = data.collectedRewards;
    for (const Ref<UserRequirement>& userRequirement : data.userRequirements.Values()) {
        if (!userRequirement)
            continue;
        // Compares the type as well as the id, because a reward of another type may have the same
        // id.
        const auto isSameRequirement = [&](const Ref<Reward>& reward) {
            return reward->rewardType == RewardType::REQUIREMENT && reward->rewardId == userRequirement->requirementId;
        };
        // The packet may also contain requirements that are hidden from players. They must not be displayed as rewards.
        if (requirementDetails.ShouldDisplayReward(userRequirement->requirementId) &&
            std::ranges::none_of(data.collectedRewards, isSameRequirement))
            rewards.push_back(
                New<Reward>(RewardType::REQUIREMENT, userRequirement->requirementId, userRequirement->level));
    }
    return rewards;
}

void StoreService::ShowRewardToast(const std::vector<Ref<Reward>>& rewards) {
    for (const Ref<Reward>& reward : rewards) {
        const bool isKnown = RewardService::HasDetailFactory(reward->rewardType);
        // An unknown type and a known type without a detail both end up as an empty `detail`. Such
        // a reward is logged and skipped, and the loop goes on with the next one.
        const auto detail = isKnown ? ICloneableRewardInfoExtensions::GetDetail(*reward) : std::nullopt;
        if (!detail)
            Logging::LogError("Reward Detail does not exist for this reward: ({0}, {1})", reward->rewardType,
                              reward->rewardId);
        else if (PelloryToastManager* toasts = PelloryToastManager::TryInstance())
            toasts->ShowToastToPlayer(ToastType::StorePurchaseSuccess,
                                      Format(rewardToastText, reward->amount, detail->name));
    }
}

} // namespace Pellory
