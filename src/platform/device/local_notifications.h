#pragma once

#include "runtime/date_time.h"
#include "runtime/dictionary.h"
#include "runtime/event.h"

namespace Engine {

struct LocalNotification {
    int id = 0;
    std::string title;
    std::string body;
    /// By the device's clock.
    DateTime deliveryTime;
    /// Empty for the app's own.
    std::string largeIcon;
    /// In place of the least notice that the platform requires.
    std::optional<TimeSpan> minimumNotificationTime;
    /// Whether it is kept when the app comes back to the foreground.
    bool reschedule = false;
};

/// The local stand-in for the platform's manager of local notifications, which only records them.
/// A new one is current for as long as it lives. Main thread only.
class LocalNotifications {
public:
    LocalNotifications();
    LocalNotifications(const LocalNotifications&) = delete;
    LocalNotifications& operator=(const LocalNotifications&) = delete;
    ~LocalNotifications();

    static LocalNotifications& Current();

    /// Takes the place of one with the same id.
    void Schedule(const LocalNotification& notification) { scheduled.Set(notification.id, notification); }
    void Cancel(int id) { scheduled.Remove(id); }
    /// Those whose time has not come, by id.
    Dictionary<int, LocalNotification> Pending() const;

    /// The app is about to go to the background, or to end.
    void OnFocusLost() const { beforeBackground.InvokeLogged(); }

    /// The last chance to schedule.
    Event<> beforeBackground;

private:
    LocalNotifications* previous;
    Dictionary<int, LocalNotification> scheduled;
};

} // namespace Engine
