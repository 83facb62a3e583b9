#pragma once

#include "game/core/notifications/notification_producer_helper.h"
#include "observation/store_lifecycle_observer.h"
#include "runtime/date_time.h"

namespace Pellory {

/// The part of `AbstractNotificationProducer` that does not depend on the store's type.
class BaseNotificationProducer : public Object, public IStoreLifecycleObserver, protected NotificationProducerHelper {
public:
    /// Does nothing. The producer's observations of the store end when the producer is destroyed.
    void OnStoreTeardown() override {}

protected:
    /// Schedules a notification, and replaces a scheduled one with the same id. `deliveryTime` is a time of the
    /// device's clock.
    static void ProduceNotification(int id, std::string title, std::string body, DateTime deliveryTime,
                                    std::optional<TimeSpan> minimumDelay = {});
    static void ProduceNotificationWithServerTimestamp(int id, std::string title, std::string body,
                                                       int64_t serverDeliveryTimestamp,
                                                       std::optional<TimeSpan> minimumDelay = {});
    static void ClearNotification(int id);
};

/// Schedules local notifications about the data of one store. `AddStoreObserver` creates a producer, usually in the
/// store's constructor.
template <class Store>
class AbstractNotificationProducer : public BaseNotificationProducer {
public:
    explicit AbstractNotificationProducer(Store& observedStore) : observedStore(&observedStore) {}

    /// Override this to observe the store. Overrides must call this function first.
    virtual void OnStoreSetup() { observedStore->AddLifecycleObserver(this); }

protected:
    const Handle<Store> observedStore;
};

} // namespace Pellory
