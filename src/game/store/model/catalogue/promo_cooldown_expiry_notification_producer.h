#pragma once

#include "game/core/notifications/abstract_notification_producer.h"
#include "game/store/model/catalogue/store_store.h"

namespace Pellory {

/// Schedules a notification on the phone for the time when a free product can be collected again. Only products whose
/// records ask for it get a notification.
class PromoCooldownExpiryNotificationProducer : public AbstractNotificationProducer<StoreStore> {
public:
    using AbstractNotificationProducer::AbstractNotificationProducer;

    void OnStoreSetup() override;

private:
    static bool CanNotify(const LocalStoreProductDetails& promo);

    void
    ProduceLocalProductNotifications(const Dictionary<std::string, Ref<LocalStoreProductDetails>>& changedProducts);
};

} // namespace Pellory
