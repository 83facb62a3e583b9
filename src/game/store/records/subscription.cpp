/*
 * Maps the player's subscriptions and the attributes that subscriptions grant. Both records carry
 * a "product_id", which links an attribute to the subscription that it comes with.
 */
#include "game/store/records/subscription.h"

#include "runtime/fields.h"

namespace Pellory {

void UserSubscription::Describe(Fields<UserSubscription>& fields) {
    fields.Add("product_id", &UserSubscription::productId).Add("expiry_date", &UserSubscription::expiryDate);
}

void IapSubscriptionAttribute::Describe(Fields<IapSubscriptionAttribute>& fields) {
    fields.Add("product_id", &IapSubscriptionAttribute::productId)
        .Add("attribute_key", &IapSubscriptionAttribute::attributeKey)
        .Add("attribute_value", &IapSubscriptionAttribute::attributeValue)
        .Add("description", &IapSubscriptionAttribute::description);
}

} // namespace Pellory
