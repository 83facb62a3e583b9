/*
 * Compares the server's time with the expiry date, so a subscription is no longer active at the
 * exact moment of expiry.
 */
#include "game/store/model/user_subscription_extension.h"

#include "game/core/stores/time_sync_store.h"
#include "game/store/records/subscription.h"

namespace Pellory {

bool UserSubscriptionExtension::IsActive(const UserSubscription& subscription) {
    return TimeSyncStore::Instance().CurrentServerTimestamp() < subscription.expiryDate;
}

} // namespace Pellory
