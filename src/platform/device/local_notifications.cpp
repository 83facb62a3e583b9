#include "platform/device/local_notifications.h"

namespace Engine {
namespace {

LocalNotifications* current = nullptr;
// Its constructor makes it the current service.
LocalNotifications defaultService;

} // namespace

LocalNotifications::LocalNotifications() : previous(std::exchange(current, this)) {}

LocalNotifications::~LocalNotifications() {
    current = previous;
}

LocalNotifications& LocalNotifications::Current() {
    return *current;
}

Dictionary<int, LocalNotification> LocalNotifications::Pending() const {
    Dictionary<int, LocalNotification> pending = scheduled;
    pending.RemoveWhere([now = DateTime::UtcNow()](int, const auto& each) { return each.deliveryTime <= now; });
    return pending;
}

} // namespace Engine
