/*
 * Runs the help desk for the logged-in player: installs it, logs in, polls for unread messages and
 * opens its screens. The answers to the poll come back through `HelpshiftEventsListener`, which
 * stores the count and a pending action in atomics. `OnUpdate` picks both up once per frame, shows
 * a toast for a new message and publishes the count to observers. Nothing else in this code may
 * write `observableUnreadMessageCount`, since its observers expect the main thread.
 */
#include "game/account/model/helpshift_manager.h"

#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "game/account/model/helpshift_events_listener.h"
#include "game/account/model/helpshift_store.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/core/addressables_utility.h"
#include "game/core/stores/user_store.h"
#include "game/realm/model/realm_store.h"
#include "platform/build_info.h"
#include "platform/runtime_platform.h"

namespace Pellory {
namespace {

// The value is sent as text whatever the type says, so the number 42 becomes `{"type": "number",
// "value": "42"}`.
DictionaryRef IssueField(const char* type, const Value& value) {
    return {{"type", type}, {"value", value.ToString()}};
}

DictionaryRef MoneyField(double amount) {
    // The invariant culture keeps the decimal point in every language: 12.5 is sent as "12.50",
    // never as "12,50".
    return IssueField("number", Format(Culture::Invariant(), "{0:F2}", amount));
}

/// Returns the facts about the player and the build that the support staff see beside each conversation.
DictionaryRef IssueConfiguration() {
    const HelpshiftStore& store = HelpshiftStore::Instance();
    const DictionaryRef fields{
        {"user_id", IssueField("number", UserStore::Instance().UserId())},
        {"total_value", MoneyField(HelpshiftStore::CurrentLifetimeSpend())},
        {"recent_spend", MoneyField(store.recentSpend)},
        {"days_since_user_creation", IssueField("number", store.daysSinceUserCreation)},
        {"realm", IssueField("singleline", RealmStore::Instance().CurrentWorldId())},
        {"client_version", IssueField("number", BaseApplication::Instance().Version())},
        {"build_commit", IssueField("singleline", BuildCommit())},
        {"asset_hash", IssueField("singleline", AddressablesUtility::AddressablesGitHash())},
    };
    return {{"customIssueFields", fields}};
}

} // namespace

void HelpshiftManager::Describe(Fields<HelpshiftManager>& fields) {
    fields.Add("appId", &HelpshiftManager::appId)
        .Add("helpshiftUnavailableMessage", &HelpshiftManager::helpshiftUnavailableMessage);
}

void HelpshiftManager::Initialize(int userId) {
    if (CurrentPlatform() == RuntimePlatform::Desktop)
        return;
    HelpDesk& desk = HelpDesk::Current();
    desk.Install({appId, DOMAIN_NAME, {{"enableInAppNotification", false}}});
    desk.Login({{"userId", std::to_string(userId)}, {"userName", UserStore::Instance().GetGameUser()->username}});
    listener = New<HelpshiftEventsListener>(this);
    desk.SetEventsListener(listener);
    // The token stays stored after this, so a later `Initialize` for another user registers it
    // again.
    if (pushToken)
        desk.RegisterPushToken(*pushToken);

    // Forgets the count of an earlier login. Otherwise the first answer for this user would be
    // compared with it and could announce a message that isn't new.
    unreadMessageCount = UNKNOWN_COUNT;
    // Must be set before the poll starts. While this is false, the help desk's answers are ignored, and the first
    // answer may arrive at once.
    isInitialized = true;
    // Ends the poll of an earlier `Initialize`, so that two polls never run side by side.
    StopAllRoutines();
    StartRoutine(PollUnreadMessageCount());
}

// Asks at once and then every 60 seconds. The loop has no end of its own, and this routine doesn't
// wait for the answer.
Routine HelpshiftManager::PollUnreadMessageCount() {
    while (true) {
        HelpDesk::Current().RequestUnreadMessageCount();
        co_await Seconds(MESSAGE_POLL_INTERVAL);
    }
}

bool HelpshiftManager::CanShowHelp() {
    const HelpshiftManager* manager = TryInstance();
    return manager && manager->IsHelpshiftAvailable() && HelpDesk::Current().hasScreens;
}

void HelpshiftManager::ShowHelp() {
    // An unavailable help desk also takes the second branch, where `ShowHelpConversations` skips
    // the screen and shows the toast.
    if (IsHelpshiftAvailable() && observableUnreadMessageCount.Val() < 1)
        ShowFAQ();
    else
        ShowHelpConversations();
}

void HelpshiftManager::ShowHelpConversations() {
    if (IsHelpshiftAvailable()) {
        ClearUnreadMessageCount();
        HelpDesk::Current().ShowConversation(IssueConfiguration());
    }
    // Needed even after the branch above, because the help desk can be initialized and still have
    // no screens to show.
    TellPlayerIfUnavailable();
}

void HelpshiftManager::ShowFAQ() const {
    HelpDesk::Current().ShowFAQs(IssueConfiguration());
    TellPlayerIfUnavailable();
}

void HelpshiftManager::TellPlayerIfUnavailable() const {
    if (!CanShowHelp())
        PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic, helpshiftUnavailableMessage);
}

void HelpshiftManager::UpdatePushToken(const std::string& token) {
    pushToken = token;
    if (isInitialized)
        HelpDesk::Current().RegisterPushToken(token);
}

void HelpshiftManager::UpdateUnreadMessageCount(int64_t newCount) {
    // The exchange stores the new count and fetches the old one in a single step, so two threads
    // can't both compare with the same old count. Going from 2 to 5 announces a message. Going
    // from 5 to 3 doesn't, nor does going from -1 to 5, because -1 means that no count was known.
    const int64_t previousCount = unreadMessageCount.exchange(newCount);
    if (previousCount != UNKNOWN_COUNT && previousCount < newCount)
        messageCountAction = MessageCountAction::RECEIVED_NEW_MESSAGE;
}

void HelpshiftManager::ClearUnreadMessageCount() {
    unreadMessageCount = 0;
    // Replaces an announcement that is still pending, so the player gets no toast about messages
    // that they are just opening.
    messageCountAction = MessageCountAction::CLEAR_UNREAD_MESSAGE_COUNT;
}

// The help desk may report messages on another thread. This function then reacts on the main thread.
void HelpshiftManager::OnUpdate() {
    // Taking the action also resets it to `NONE`, so each one is handled once. Several new counts
    // within one frame lead to a single toast.
    const MessageCountAction action = messageCountAction.exchange(MessageCountAction::NONE);
    if (action == MessageCountAction::RECEIVED_NEW_MESSAGE)
        AnnounceNewMessage();
    // Until the first count arrives, observers keep the value that they have and never see -1.
    if (const int64_t count = unreadMessageCount; count != UNKNOWN_COUNT)
        observableUnreadMessageCount.SetVal(count);
}

void HelpshiftManager::AnnounceNewMessage() {
    PelloryToastManager::Instance().Enqueue(
        ToastType::HelpshiftSupport,
        {{"title", LocalizedString("Nuvo Support")},
         {"message", LocalizedString("You've received a message from the Help centre!")},
         {"toast_action_method", Callback<>(this, &HelpshiftManager::ShowHelpConversations)}});
}

void HelpshiftManager::OnDestroy() {
    // `isInitialized` is still false if `Initialize` was never called or returned early on a
    // desktop, and then there is no login to end.
    if (isInitialized)
        HelpDesk::Current().Logout();
    SingletonBehaviour::OnDestroy();
}

const Registration helpshiftManager([](TypeRegistry& types) { types.Add<HelpshiftManager>(); });

} // namespace Pellory
