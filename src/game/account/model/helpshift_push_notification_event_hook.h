#pragma once

#include "app/push/push_notification_controller.h"

namespace Pellory {

/// Hands each push token to the help desk.
class HelpshiftPushNotificationEventHook : public AbstractPushNotificationHooks {
public:
    static void Describe(Fields<HelpshiftPushNotificationEventHook>& fields);

    void OnFcmTokenReceived(const std::string& token) override { OnTokenReceived(token); }
    void OnApnsTokenReceived(const std::string& token) override { OnTokenReceived(token); }

private:
    void OnTokenReceived(const std::string& token);
    Routine Register(std::string token);

    /// The seconds to wait for a manager that does not exist yet.
    float waitDelay = 5;
};

} // namespace Pellory
