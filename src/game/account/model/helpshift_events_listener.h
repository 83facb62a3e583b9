#pragma once

#include "platform/device/help_desk.h"

namespace Pellory {

class HelpshiftManager;

/// Turns the help desk's events into changes of the manager's unread count.
class HelpshiftEventsListener : public Object, public IHelpDeskListener {
public:
    explicit HelpshiftEventsListener(Handle<HelpshiftManager> manager) : manager(std::move(manager)) {}

    void HandleHelpshiftEvent(const std::string& eventName, const ValueDictionary& eventData) override;
    void AuthenticationFailedForUser(HelpDeskAuthFailure reason) override;

private:
    Handle<HelpshiftManager> manager;
};

} // namespace Pellory
