#pragma once

#include "platform/device/stand_in.h"
#include "runtime/enum_names.h"
#include "runtime/value.h"

namespace Engine {

NAMED_ENUM(HelpDeskAuthFailure, TokenMissing, TokenInvalid, Unknown);
NAMED_ENUM(HelpDeskPage, None, Faq, Conversation);

/// A real help desk may call it on any thread.
class IHelpDeskListener {
public:
    virtual ~IHelpDeskListener() = default;

    virtual void HandleHelpshiftEvent(const std::string& eventName, const ValueDictionary& eventData) = 0;
    virtual void AuthenticationFailedForUser(HelpDeskAuthFailure reason) = 0;
};

/// The local stand-in for the help desk. It has no screens: it records what it is asked, and answers at once.
class HelpDesk : public StandIn<HelpDesk> {
public:
    struct Installation {
        std::string appId;
        std::string domain;
        ValueDictionary configuration;
    };

    void Install(Installation settings) { installation = std::move(settings); }
    void Login(const ValueDictionary& userData) { user = userData; }
    void Logout() { user.reset(); }
    void SetEventsListener(Handle<IHelpDeskListener> eventsListener) { listener = std::move(eventsListener); }
    void RegisterPushToken(std::string token) { pushToken = std::move(token); }

    /// The listener hears the answer.
    void RequestUnreadMessageCount() const;
    void ShowFAQs(const ValueDictionary& configuration) { Show(HelpDeskPage::Faq, configuration); }
    /// The player reads what was unread.
    void ShowConversation(const ValueDictionary& configuration);

    /// Whether the player sees a page that is shown.
    bool hasScreens = false;
    int64_t unreadMessageCount = 0;
    std::optional<Installation> installation;
    std::optional<ValueDictionary> user;
    std::string pushToken;
    HelpDeskPage shownPage = HelpDeskPage::None;
    ValueDictionary shownConfiguration;
    Handle<IHelpDeskListener> listener;

private:
    void Show(HelpDeskPage page, const ValueDictionary& configuration);
};

} // namespace Engine
