#include "platform/device/help_desk.h"

#include "runtime/console.h"
#include "runtime/format.h"

namespace Engine {

void HelpDesk::RequestUnreadMessageCount() const {
    if (listener)
        listener->HandleHelpshiftEvent("receivedUnreadMessageCount", {{"count", unreadMessageCount}});
}

void HelpDesk::ShowConversation(const DictionaryRef& configuration) {
    unreadMessageCount = 0;
    Show(HelpDeskPage::Conversation, configuration);
}

void HelpDesk::Show(HelpDeskPage page, const DictionaryRef& configuration) {
    shownPage = page;
    shownConfiguration = configuration;
    Console::Log(Format("The help desk would now show its page {0}", page));
}

} // namespace Engine
