#pragma once

#include "game/core/notifications/notification_producer_helper.h"
#include "observation/store_lifecycle_observer.h"
#include "runtime/date_time.h"

namespace Pellory {

/// The part of `AbstractNotificationProducer` that does not depend on the store's type.
class BaseNotificationProducer : public Object, public IStoreLifecycleObserver, protected NotificationProducerHelper {
public:
    /// Observations need no undoing: they go with the producer.
    void OnStoreTeardown() override {}

protected:
    /// Replaces a pending one with that id. `deliveryTime` is by the device's clock.
    static void ProduceNotification(int id, std::string title, std::string body, DateTime deliveryTime,
                                    std::optional<TimeSpan> overrideMinimumNotificationTime = {});
    static void ProduceNotificationWithServerTimestamp(int id, std::string title, std::string body,
                                                       int64_t serverDeliveryTimestamp,
                                                       std::optional<TimeSpan> overrideMinimumNotificationTime = {});
    static void ClearNotification(int id);
};

/// Schedules local notifications for the timers of one store. The store's constructor runs
/// `New<Producer>(*this)->OnStoreSetup()`, and owns the producer from then on.
template <class Store>
class AbstractNotificationProducer : public BaseNotificationProducer {
public:
    explicit AbstractNotificationProducer(Store& observedStore) : observedStore(&observedStore) {}

    /// An override calls this one and starts observing.
    virtual void OnStoreSetup() { observedStore->AddLifecycleObserver(this); }

protected:
    const Handle<Store> observedStore;
};

} // namespace Pellory
