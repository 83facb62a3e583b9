/*
 * Keeps the scheduled notifications in step with the cooldowns of the local products. Each change
 * to the store's products leads to a new decision for the changed ones: either schedule a
 * notification for the end of the cooldown, or clear the one that may exist.
 */
#include "game/store/model/catalogue/promo_cooldown_expiry_notification_producer.h"

#include "foundation/localization/localized_string.h"
#include "game/store/model/abstract_promo_product_details_extension.h"
#include "game/store/model/local_store_product_details_extension.h"

namespace Pellory {
namespace {

const LocalizedString title = "Reward Available";
const LocalizedString body = "{0} is ready to collect!";

} // namespace

void PromoCooldownExpiryNotificationProducer::OnStoreSetup() {
    AbstractNotificationProducer::OnStoreSetup();
    observedStore->localStoreProductDetails.ObserveDiff(
        {this, &PromoCooldownExpiryNotificationProducer::ProduceLocalProductNotifications});
}

bool PromoCooldownExpiryNotificationProducer::CanNotify(const LocalStoreProductDetails& promo) {
    // Either the highlight type or the product's own property can ask for the notification. The
    // running cooldown and the price of zero are required in both cases.
    const bool isWanted = AbstractPromoProductDetailsExtension::CanHighlightOnViewOrAvailable(promo) ||
                          (promo.properties && promo.properties->notifyOnCooldownEnd);
    return isWanted && AbstractPromoProductDetailsExtension::IsInCooldown(promo) &&
           LocalStoreProductDetailsExtension::IsFree(promo);
}

void PromoCooldownExpiryNotificationProducer::ProduceLocalProductNotifications(
    const Dictionary<std::string, Ref<LocalStoreProductDetails>>& changedProducts) {
    for (const std::string& productId : changedProducts.Keys()) {
        // The id is built from the product id, so the branch that clears finds the notification
        // that an earlier change scheduled.
        const int id = GetId(NotificationType::CooldownPromoAvailable, productId);
        // Takes the current record from the store. A product that was removed is null here, so its
        // notification is cleared below.
        const Ref<LocalStoreProductDetails> product = observedStore->localStoreProductDetails.Get(productId);
        if (product && CanNotify(*product)) {
            // `CanNotify` has checked that the cooldown is running, so it has an end.
            ProduceNotificationWithServerTimestamp(id, title, Format(body, product->productName),
                                                   product->promoPurchaseCooldownEndDate.value_or(0));
        } else {
            ClearNotification(id);
        }
    }
}

} // namespace Pellory
