#pragma once

#include "app/push/push_notification_controller.h"

namespace Pellory {

/// Passes push tokens to the help desk.
class HelpshiftPushNotificationEventHook : public AbstractPushNotificationHooks {
public:
    static void Describe(Fields<HelpshiftPushNotificationEventHook>& fields);

    void OnFcmTokenReceived(const std::string& token) override { OnTokenReceived(token); }
    void OnApnsTokenReceived(const std::string& token) override { OnTokenReceived(token); }

private:
    void OnTokenReceived(const std::string& token);
    Routine Register(std::string token);

    /// If there is no `HelpshiftManager` yet when a push token arrives, this class tries once more after this number of
    /// seconds.
    float waitDelay = 5;
};

} // namespace Pellory
