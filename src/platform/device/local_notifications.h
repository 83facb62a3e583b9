#pragma once

#include "runtime/date_time.h"
#include "runtime/dictionary.h"
#include "runtime/event.h"

namespace Engine {

struct LocalNotification {
    int id = 0;
    std::string title;
    std::string body;
    /// The time when the notification appears, by the clock of the device.
    DateTime deliveryTime;
    /// The name of the icon. If it is empty, the notification has the icon of the app.
    std::string largeIcon;
    /// The minimum time between scheduling the notification and showing it. If it is empty, the platform's minimum
    /// applies.
    std::optional<TimeSpan> minimumDelay;
    /// Whether the notification remains scheduled when the app comes back to the foreground.
    bool reschedule = false;
};

/// A local stand-in for the platform's service for local notifications. It only records them. A new
/// `LocalNotifications` replaces the current one for as long as it exists. Only for the main thread.
class LocalNotifications {
public:
    LocalNotifications();
    LocalNotifications(const LocalNotifications&) = delete;
    LocalNotifications& operator=(const LocalNotifications&) = delete;
    ~LocalNotifications();

    static LocalNotifications& Current();

    /// Schedules a notification. It replaces any other with the same id.
    void Schedule(const LocalNotification& notification) { scheduled.Set(notification.id, notification); }
    void Cancel(int id) { scheduled.Remove(id); }
    /// Returns the notifications that haven't appeared yet. The keys are their ids.
    Dictionary<int, LocalNotification> Pending() const;

    /// Raises `beforeBackground`. Must be called before the app goes to the background.
    void OnFocusLost() const { beforeBackground.InvokeAndLogErrors(); }

    /// Raised by `OnFocusLost`, before the app goes to the background. Observers can still schedule notifications then.
    Event<> beforeBackground;

private:
    LocalNotifications* previous;
    Dictionary<int, LocalNotification> scheduled;
};

} // namespace Engine
