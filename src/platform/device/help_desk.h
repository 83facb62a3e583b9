#pragma once

#include "platform/device/stand_in.h"
#include "runtime/enum_names.h"
#include "runtime/value.h"

namespace Engine {

NAMED_ENUM(HelpDeskAuthFailure, TokenMissing, TokenInvalid, Unknown);
NAMED_ENUM(HelpDeskPage, None, Faq, Conversation);

/// Receives the events of the help desk. A real help desk may call these functions on any thread.
class IHelpDeskListener {
public:
    virtual ~IHelpDeskListener() = default;

    virtual void HandleHelpshiftEvent(const std::string& eventName, const DictionaryRef& eventData) = 0;
    virtual void AuthenticationFailedForUser(HelpDeskAuthFailure reason) = 0;
};

/// A local stand-in for the help desk. It records the game's requests, but can't show any pages.
class HelpDesk : public StandIn<HelpDesk> {
public:
    struct Installation {
        std::string appId;
        std::string domain;
        DictionaryRef configuration;
    };

    void Install(Installation settings) { installation = std::move(settings); }
    void Login(const DictionaryRef& userData) { user = userData; }
    void Logout() { user.reset(); }
    void SetEventsListener(Handle<IHelpDeskListener> eventsListener) { listener = std::move(eventsListener); }
    void RegisterPushToken(std::string token) { pushToken = std::move(token); }

    /// Passes the number of unread messages to the listener that was set with `SetEventsListener`.
    void RequestUnreadMessageCount() const;
    void ShowFAQs(const DictionaryRef& configuration) { Show(HelpDeskPage::Faq, configuration); }
    /// Shows the conversation with the help desk. After that, no message is unread.
    void ShowConversation(const DictionaryRef& configuration);

    /// Whether the help desk can really show its pages. If not, the main menu and the settings have no help button.
    bool hasScreens = false;
    int64_t unreadMessageCount = 0;
    std::optional<Installation> installation;
    std::optional<DictionaryRef> user;
    std::string pushToken;
    HelpDeskPage shownPage = HelpDeskPage::None;
    DictionaryRef shownConfiguration;
    Handle<IHelpDeskListener> listener;

private:
    void Show(HelpDeskPage page, const DictionaryRef& configuration);
};

} // namespace Engine
