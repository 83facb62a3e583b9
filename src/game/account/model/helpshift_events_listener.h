#pragma once

#include "platform/device/help_desk.h"

namespace Pellory {

class HelpshiftManager;

/// Receives the events of the help desk, and updates the number of unread messages in `HelpshiftManager`.
class HelpshiftEventsListener : public Object, public IHelpDeskListener {
public:
    explicit HelpshiftEventsListener(Handle<HelpshiftManager> manager) : manager(std::move(manager)) {}

    void HandleHelpshiftEvent(const std::string& eventName, const DictionaryRef& eventData) override;
    void AuthenticationFailedForUser(HelpDeskAuthFailure reason) override;

private:
    Handle<HelpshiftManager> manager;
};

} // namespace Pellory
