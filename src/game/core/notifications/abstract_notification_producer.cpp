#include "game/core/notifications/abstract_notification_producer.h"

#include "game/core/stores/time_sync_store.h"
#include "platform/device/local_notifications.h"

namespace Pellory {

void BaseNotificationProducer::ProduceNotification(int id, std::string title, std::string body, DateTime deliveryTime,
                                                   std::optional<TimeSpan> overrideMinimumNotificationTime) {
    LocalNotifications::Current().Schedule({.id = id,
                                            .title = std::move(title),
                                            .body = std::move(body),
                                            .deliveryTime = deliveryTime,
                                            .minimumDelay = overrideMinimumNotificationTime,
                                            .reschedule = true});
}

void BaseNotificationProducer::ProduceNotificationWithServerTimestamp(
    int id, std::string title, std::string body, int64_t serverDeliveryTimestamp,
    std::optional<TimeSpan> overrideMinimumNotificationTime) {
    const DateTime deliveryTime =
        TimeSyncStore::Instance().ServerToClientDateTime(DateTime::FromUnixSeconds(serverDeliveryTimestamp));
    ProduceNotification(id, std::move(title), std::move(body), deliveryTime, overrideMinimumNotificationTime);
}

void BaseNotificationProducer::ClearNotification(int id) {
    LocalNotifications::Current().Cancel(id);
}

} // namespace Pellory
