/*
 * Adds up what the active subscriptions grant and writes the sum to the attribute store under a
 * single source id. This happens again when the player's subscriptions change, and when the next
 * one expires, for which each run schedules its successor.
 */
#include "game/store/model/catalogue/store_attribute_driver.h"

#include "engine/frame/scheduler.h"
#include "game/core/stores/time_sync_store.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/user_subscription_extension.h"

namespace Pellory {

StoreAttributeDriver::StoreAttributeDriver(StoreStore& store) : AttributeDriver(store) {}

void StoreAttributeDriver::Setup() {
    observedStore->userSubscriptions.Observe({this, &StoreAttributeDriver::UpdateSources});
}

void StoreAttributeDriver::WriteSources() {
    AttributeValues grantedAttributes;
    for (const auto& [productId, subscription] : observedStore->userSubscriptions) {
        if (!UserSubscriptionExtension::IsActive(*subscription))
            continue;
        // Collects the rows of one subscription first, and leaves it to `MergeAttributes` to
        // combine keys that several subscriptions grant.
        AttributeValues attributes;
        for (const Ref<IapSubscriptionAttribute>& row : TechTreeStore::Tables().iapSubscriptionAttributes[productId])
            attributes.Set(row->attributeKey, static_cast<float>(row->attributeValue));
        attributeStore->MergeAttributes(attributes, /*target=*/grantedAttributes);
    }
    // Also runs with an empty set, so that the store learns when the last subscription has ended.
    attributeStore->WriteAttributesToStore(grantedAttributes, PermanentAttributeSourceId::SOURCE_ID_SUBSCRIPTION);
    ScheduleNextExpiryUpdate();
}

// Schedules an update for the time when the next of the player's subscriptions expires. The store doesn't change at
// that time, so no observer would start the update.
void StoreAttributeDriver::ScheduleNextExpiryUpdate() {
    const Callback<> update{this, &StoreAttributeDriver::UpdateSources};
    // Keeps at most one update pending, even if the subscriptions change several times before the
    // expiry.
    Scheduler::Cancel(update);
    if (const std::optional<int64_t> expiry = observedStore->NextSubscriptionExpiry())
        Scheduler::After(*expiry - TimeSyncStore::Instance().CurrentServerTimestamp(), update);
}

} // namespace Pellory
