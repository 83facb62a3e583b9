/*
 * Drives the view of one private conversation. Changes in `PrivateChatStore` lead to
 * `PopulateMessages`, which rebuilds the rows from the stored messages. A poll doesn't touch the
 * rows itself: its answer goes into the store, and the observation of the store brings it to the
 * view. While the WebSocket is closed, a routine polls repeatedly; while it is open, single polls
 * follow a connection, a sent text or unread messages. `RuntimeSetup` must have read the other
 * player's id before populating starts, because the observations of the chat are keyed by it.
 */
#include "app/base_application.h"
#include "engine/data/type_registry.h"
#include "engine/frame/routine.h"
#include "foundation/logging/logging.h"
#include "game/chat/model/private_chat_api.h"
#include "game/chat/model/private_chat_store.h"
#include "game/chat/model/private_chat_store_utils.h"
#include "game/chat/ui/chat_input.h"
#include "game/chat/ui/conversations/private_chat_widget_data_factory.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "game/core/api/poll_period.h"
#include "game/core/records/game_config.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/user_store.h"
#include "game/profile/ui/profile_manage_menu_child_populator.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/text/native_input_field.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_layer_pair.h"
#include "ui/views/view_manager.h"

#include <ranges>

namespace Pellory {
namespace {

/// Shows the private conversation with another player. The view's argument is the id of that player.
class PrivateChatPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<PrivateChatPopulator>& fields);

private:
    using Toast = PelloryToastManager::Toast;

    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override { ReadArguments(args, otherUserId); }
    void StartRuntimePopulating() override;
    void StopRuntimePopulating() override;

    void OnSubscriptionUpdate();
    void StartFallbackPolling();
    void StopFallbackPolling();
    Routine PollRepeatedly();
    void Poll();

    void OnOtherUserUpdate();
    void OnMessageIdListUpdate();
    void PopulateMessages();

    void OnSend(const std::string& text);
    void OnAvatarClicked(int avatarId, const Ref<User>& user);
    void OnManage();
    bool IsFromOtherUser(const Toast& toast) const;

    Handle<NativeInputField> inputField;
    ViewLayerPair profileMiniView;
    ViewLayerPair manageMenuChildView;

    AwaitedList messageListStatus{*this, widgetData};
    int otherUserId = 0;
    /// True until a poll has succeeded. Until then, polls ask for the newest messages, and not for those after
    /// `lastId`.
    bool initialPoll = true;
    // Set by `PopulateMessages`, and empty until both the other player and the list of message ids
    // are known. Until then, polls ask for the newest messages even if an earlier poll has
    // succeeded.
    std::optional<int> lastId;
    // Null while no routine polls, which is how `StartFallbackPolling` knows whether to start one.
    Ref<RunningRoutine> fallbackPolling;
    // The last known record of the other player, kept if a later lookup finds nothing.
    Ref<User> otherUser;
    Ref<ChatInput> input;
    std::optional<ViewHash> manageChildViewHash;
    // Observes the contents of the list of message ids. It is separate so that
    // `OnMessageIdListUpdate` can move it to another list without ending the other observations.
    ObservationSet messageObservation;
};

} // namespace

void PrivateChatPopulator::Describe(Fields<PrivateChatPopulator>& fields) {
    using Self = PrivateChatPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("inputField", &Self::inputField)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("manageMenuView", &Self::manageMenuChildView);
}

void PrivateChatPopulator::RuntimeInitialize() {
    using Self = PrivateChatPopulator;
    // Requests the messages after each sent text, because not every server sends the new message in its answer.
    const Callback<> poll{this, &Self::Poll};
    input = New<ChatInput>(inputField, /*pollAfterFailure=*/poll, /*onSent=*/poll);
    AddCallback("on_send", &Self::OnSend);
    AddCallback("on_avatar_clicked", &Self::OnAvatarClicked);
    AddCallback("on_manage", &Self::OnManage);
    // Gives the view defined values until the other player and the messages are known.
    widgetData["username_text"] = "";
    widgetData["chat_list"] = ListRef();
}

void PrivateChatPopulator::StartRuntimePopulating() {
    using Self = PrivateChatPopulator;
    PrivateChatStore& store = PrivateChatStore::Instance();
    // `subscription` says whether the WebSocket is open. If it isn't, the view must poll for new messages.
    CallNowAndOnChange(&Self::OnSubscriptionUpdate, ConnectivityStore::Instance().subscription);
    // The user and the message list can arrive in either order. `PopulateMessages` returns early
    // until both are known, so the later of the two fills the view.
    CallNowAndOnChange(&Self::OnOtherUserUpdate, KeyIn(store.users, otherUserId));
    CallNowAndOnChange(&Self::OnMessageIdListUpdate, KeyIn(store.privateMessageIdListByUser, otherUserId));
    // Polls as soon as there are unread messages, because the player reads them in this view. When the client requests
    // the messages, the server marks them as read.
    observations.Observe(KeyIn(store.unreadCountsByUser, otherUserId),
                         {this, [this] {
                              if (PrivateChatStore::Instance().unreadCountsByUser.Get(otherUserId) > 0)
                                  Poll();
                          }});
    PelloryToastManager::Instance().DisableToastType(ToastType::PrivateMessageReceived, {this, &Self::IsFromOtherUser});
}

void PrivateChatPopulator::StopRuntimePopulating() {
    // `TryInstance` allows for the manager being gone already. The predicate is the same one that
    // was passed when the toasts were disabled.
    if (PelloryToastManager* toasts = PelloryToastManager::TryInstance())
        toasts->EnableToastType(ToastType::PrivateMessageReceived, {this, &PrivateChatPopulator::IsFromOtherUser});
    messageObservation.Clear();
    messageListStatus.Reset();
    StopFallbackPolling();
}

// Runs once at the start and then on each change of the subscription. With an open socket it polls
// once, which fetches the first messages or, after a reconnection, those that were missed. With a
// closed one it starts the routine, unless there is no application or it is pausing or quitting.
void PrivateChatPopulator::OnSubscriptionUpdate() {
    const BaseApplication* application = BaseApplication::TryInstance();
    if (!ConnectivityStore::Instance().SubscriptionConnected()) {
        if (application && !application->Pausing() && !application->Quitting())
            StartFallbackPolling();
    } else {
        StopFallbackPolling();
        Poll();
    }
}

void PrivateChatPopulator::StartFallbackPolling() {
    // Keeps a second routine from starting if the subscription changes while the socket stays
    // closed.
    if (!fallbackPolling)
        fallbackPolling = StartRoutine(PollRepeatedly());
}

void PrivateChatPopulator::StopFallbackPolling() {
    // Empties the handle as well, so that `StartFallbackPolling` can start a new routine later. No
    // routine needs to be running: `OnSubscriptionUpdate` also comes here if the socket is open
    // from the start.
    StopRoutine(std::exchange(fallbackPolling, nullptr));
}

// Polls first and waits afterwards, so messages are requested as soon as the routine runs. The
// loop doesn't end by itself; `StopFallbackPolling` has to stop it. The period is computed anew in
// each round.
Routine PrivateChatPopulator::PollRepeatedly() {
    while (true) {
        Poll();
        co_await Seconds(PollPeriod(&GameConfig::chatPollPeriod));
    }
}

// Requests messages once. If `lastId` is 57, the first poll still sends no id; after it has
// succeeded, the next one sends 57 and so asks only for what came later.
void PrivateChatPopulator::Poll() {
    // `PrivateChatStore` has already received the messages.
    const auto onSuccess = [this](const Ref<OtherUserPacket>&) { initialPoll = false; };
    const auto logFailure = [](const Value&, const std::string& message) {
        Logging::Log("Error when polling private chat: {0}", message);
    };
    // Until a poll has succeeded, asks for the newest messages, and not for those after `lastId`. The store may lack
    // earlier ones.
    const std::optional<int> knownId = initialPoll ? std::nullopt : lastId;
    // Lets `messageListStatus` follow the request, and tells it to call `Poll` again to repeat a
    // failed one.
    const auto call = messageListStatus.TrackCall(/*repeatAfterFailure=*/{this, &PrivateChatPopulator::Poll});
    PrivateChatAPI::GetMessages(otherUserId, knownId, {this, call.OnSuccess(onSuccess)},
                                {this, call.OnFailure(logFailure)},
                                /*retry=*/false);
}

void PrivateChatPopulator::OnOtherUserUpdate() {
    const Ref<User> user = PrivateChatStoreUtils::GetUser(otherUserId);
    // For an unknown user, the name and `otherUser` stay as they are. A change of the store's
    // entry runs this again.
    if (!user)
        return;
    otherUser = user;
    widgetData["username_text"] = UserExtension::GetFormattedUsername(*user);
    PopulateMessages();
}

void PrivateChatPopulator::OnMessageIdListUpdate() {
    // Without this, changes to a list that the store has since replaced would still rebuild the
    // rows.
    messageObservation.Clear();
    if (const auto ids = PrivateChatStore::Instance().privateMessageIdListByUser.Get(otherUserId))
        messageObservation.Observe(*ids, {this, &PrivateChatPopulator::PopulateMessages});
    PopulateMessages();
}

// Builds all rows anew, from the last id in the list to the first. Each listed id needs its
// message in `privateMessagesByUser`, because it is looked up and dereferenced here.
void PrivateChatPopulator::PopulateMessages() {
    const PrivateChatStore& store = PrivateChatStore::Instance();
    const Ref<ObservableList<int>> ids = store.privateMessageIdListByUser.Get(otherUserId);
    if (!ids || !otherUser)
        return;
    lastId = PrivateChatStoreUtils::GetLastIdForPolling(otherUserId);
    const Dictionary<int, Ref<PrivateMessage>>& messages = store.privateMessagesByUser.At(otherUserId);
    const CellList rows;
    for (const int id : std::views::reverse(ids->Items())) {
        const PrivateMessage& message = *messages.At(id);
        // Only two players take part, so whoever isn't the other one is the player. If
        // `otherUserId` is 7, a message from 7 becomes a `chat_row_other`, and one from 3 a
        // `chat_row_own`.
        const bool isOwn = message.fromUserId != otherUserId;
        const DictionaryRef row = rows.Add(isOwn ? "chat_row_own" : "chat_row_other");
        row["data_identifier"] = id;
        row["reporting_enabled"] = false;
        PrivateChatWidgetDataFactory::PopulatePrivateMessage(row, message,
                                                             isOwn ? UserStore::Instance().GetGameUser() : otherUser);
    }
    widgetData["chat_list"] = rows;
    messageListStatus.SetIsEmpty(rows.IsEmpty());
}

// `ChatInput` supplies the callbacks for the request. No row is added here: the new message
// appears once the store contains it.
void PrivateChatPopulator::OnSend(const std::string& text) {
    input->Send<Ref<PrivateMessage>>(text, [&](const auto& success, const auto& failure) {
        PrivateChatAPI::SendPrivateMessage(otherUserId, text, success, failure, /*retry=*/false);
    });
}

// `user` is the context with which the avatar's widget data was filled, and is null for an unknown
// sender. The player's own avatar opens nothing.
void PrivateChatPopulator::OnAvatarClicked(int /*avatarId*/, const Ref<User>& user) {
    if (user && user->userId != UserStore::Instance().UserId())
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(user));
}

void PrivateChatPopulator::OnManage() {
    // Unfriending or blocking the other player from the menu also closes the conversation.
    const Callback<> closeView{this, &PrivateChatPopulator::DismissView};
    ProfileManageMenuChildPopulator::Toggle(manageChildViewHash, *this, manageMenuChildView, otherUserId, otherUser,
                                            {.onUnfriend = closeView, .onBlock = closeView});
}

// Limits the disabled toasts to this conversation, so messages from other players still show
// theirs.
bool PrivateChatPopulator::IsFromOtherUser(const Toast& toast) const {
    return toast.args.Get("from_user_id") == Value(otherUserId);
}

// Constructing this constant passes on the function that registers the populator. The class is in
// an unnamed namespace, so code elsewhere can't name it and has to get it through the registry.
const Registration privateChatPopulator([](TypeRegistry& types) { types.Add<PrivateChatPopulator>(); });

} // namespace Pellory
