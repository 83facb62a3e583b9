#include "game/store/model/catalogue/store_attribute_driver.h"

#include "game/core/tables/tech_tree_store.h"
#include "game/store/model/catalogue/store_store.h"
#include "game/store/model/user_subscription_extension.h"

namespace Pellory {

StoreAttributeDriver::StoreAttributeDriver(StoreStore& store) : AttributeDriver(store) {}

void StoreAttributeDriver::Setup() {
    observedStore->userSubscriptions.Observe({this, &StoreAttributeDriver::OnUserSubscriptionsUpdate});
}

void StoreAttributeDriver::OnUserSubscriptionsUpdate() {
    if (!TechTreeStore::TryTables())
        return;
    const TransactionScope batch(*attributeStore);
    AttributeValues granted;
    for (const auto& [productId, subscription] : observedStore->userSubscriptions) {
        if (!UserSubscriptionExtension::IsActive(*subscription))
            continue;
        AttributeValues values;
        for (const Ref<IapSubscriptionAttribute>& row : TechTreeStore::Tables().iapSubscriptionAttributes[productId])
            values.Set(row->attributeKey, static_cast<float>(row->attributeValue));
        attributeStore->MergeAttributes(values, granted);
    }
    attributeStore->WriteAttributesToStore(granted, PermanentAttributeSourceId::SOURCE_ID_SUBSCRIPTION);
}

} // namespace Pellory
