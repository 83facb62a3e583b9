#pragma once

#include "foundation/localization/localized_string.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "observation/observable_object.h"

#include <atomic>

namespace Pellory {

class HelpshiftEventsListener;

/// Opens the help desk, and counts its messages that the player hasn't read.
class HelpshiftManager : public SingletonBehaviour<HelpshiftManager> {
public:
    static constexpr const char* DOMAIN_NAME = "help.pellory.invalid";
    /// In seconds.
    static constexpr double MESSAGE_POLL_INTERVAL = 60;

    static void Describe(Fields<HelpshiftManager>& fields);

    /// Starts the help desk for the player. Call this after the login. Does nothing on desktops, which have no help
    /// desk.
    void Initialize(int userId);
    bool IsHelpshiftAvailable() const { return isInitialized; }
    /// Whether the help desk is initialized and can show its screens.
    static bool CanShowHelp();

    /// Shows the conversations if there are unread messages, and otherwise the FAQ. If the help desk can't be shown, a
    /// toast says so.
    void ShowHelp();
    void ShowHelpConversations();
    void ShowFAQ() const;

    /// Passes the push token to the help desk. A token that arrives before `Initialize` is kept until then.
    void UpdatePushToken(const std::string& token);

    /// This and the next function may be called on any thread. `observableUnreadMessageCount` changes in the next
    /// frame.
    void UpdateUnreadMessageCount(int64_t newCount);
    void ClearUnreadMessageCount();

    ObservableObject<int64_t> observableUnreadMessageCount;

protected:
    void OnDestroy() override;

private:
    enum class MessageCountAction { NONE, RECEIVED_NEW_MESSAGE, CLEAR_UNREAD_MESSAGE_COUNT };

    static constexpr int64_t UNKNOWN_COUNT = -1;

    void OnUpdate() override;

    Routine PollUnreadMessageCount();
    void AnnounceNewMessage();
    void TellPlayerIfUnavailable() const;

    std::string appId;
    LocalizedString helpshiftUnavailableMessage = "Sorry, support isn't currently available";

    Ref<HelpshiftEventsListener> listener;
    std::optional<std::string> pushToken;
    std::atomic<bool> isInitialized = false;
    std::atomic<int64_t> unreadMessageCount = UNKNOWN_COUNT;
    std::atomic<MessageCountAction> messageCountAction = MessageCountAction::NONE;
};

} // namespace Pellory
