/*
 * Schedules and cancels local notifications for the producers. Times given by the server are first
 * converted to the device's clock, then take the same path as the others.
 */
#include "game/core/notifications/abstract_notification_producer.h"

#include "game/core/stores/time_sync_store.h"
#include "platform/device/local_notifications.h"

namespace Pellory {

void BaseNotificationProducer::ProduceNotification(int id, std::string title, std::string body, DateTime deliveryTime,
                                                   std::optional<TimeSpan> minimumDelay) {
    // With `reschedule`, the notification remains scheduled when the game comes back to the foreground.
    LocalNotifications::Current().Schedule({.id = id,
                                            .title = std::move(title),
                                            .body = std::move(body),
                                            .deliveryTime = deliveryTime,
                                            .minimumDelay = minimumDelay,
                                            .reschedule = true});
}

// The timestamp is in whole Unix seconds of the server's clock. If the device's clock is 30
// seconds ahead, 1000 becomes 1030. The minimum delay is a span and not a point in time, so it
// needs no conversion.
void BaseNotificationProducer::ProduceNotificationWithServerTimestamp(int id, std::string title, std::string body,
                                                                      int64_t serverDeliveryTimestamp,
                                                                      std::optional<TimeSpan> minimumDelay) {
    const DateTime deliveryTime =
        TimeSyncStore::Instance().ServerToClientDateTime(DateTime::FromUnixSeconds(serverDeliveryTimestamp));
    ProduceNotification(id, std::move(title), std::move(body), deliveryTime, minimumDelay);
}

// Needs the id used for scheduling, so build both with GetId from the same parts.
void BaseNotificationProducer::ClearNotification(int id) {
    LocalNotifications::Current().Cancel(id);
}

} // namespace Pellory
