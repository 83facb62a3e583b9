/*
 * Implements the buttons and the online polling that screens with friends share. Callbacks are
 * registered by name, and later receive arguments such as a user id or the context of an avatar.
 * The online routine runs from `StartRuntimePopulating` to `StopRuntimePopulating`. The member
 * functions are defined here and not in the header, so only the instantiations at the end can be
 * linked.
 */
#include "game/chat/ui/friends/friend_list_populator.h"

#include "game/chat/model/chat_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/ui_relationship_service.h"
#include "game/chat/ui/ui_chat_service.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/records/other_user.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

template <class Base>
void FriendListPopulator<Base>::Describe(Fields<FriendListPopulator>& fields) {
    // `template` is needed because the type of `fields` depends on `Base`, and the compiler would
    // otherwise read the `<` as a comparison.
    fields.template Inherit<Base>()
        .Add("privateChatView", &FriendListPopulator::privateChatView)
        .Add("profileMiniView", &FriendListPopulator::profileMiniView)
        .Add("chatDialogView", &FriendListPopulator::chatDialogView);
}

template <class Base>
void FriendListPopulator<Base>::RuntimeInitialize() {
    Base::RuntimeInitialize();
    // `OnFindFriend` is virtual, so this pointer also reaches an override in a derived class.
    this->AddCallback("on_find_friend", &FriendListPopulator::OnFindFriend);
    this->AddCallback("on_avatar_clicked", &FriendListPopulator::OnAvatarClicked);
    this->AddCallback("on_chat", &FriendListPopulator::OnChat);
    // Adapts a function that takes a user id to the argument list of a callback. With the
    // arguments {42}, `on_cancel` runs `CancelRequest(42)`.
    const auto addUserCallback = [this](const char* name, void (*action)(int userId)) {
        this->AddCallback(name, [action](const ListRef& args) { action(args.Get(0).As<int>()); });
    };
    addUserCallback("on_add_friend", &UIRelationshipService::AddFriend);
    // The player accepts a friend request by adding its sender as a friend.
    addUserCallback("on_accept", &UIRelationshipService::AddFriend);
    addUserCallback("on_cancel", &UIRelationshipService::CancelRequest);
    addUserCallback("on_unblock", &UIRelationshipService::Unblock);
}

// The designer's callbacks open the views without arguments, and none of them changes a
// relationship.
template <class Base>
void FriendListPopulator<Base>::DesignerInitialize() {
    Base::DesignerInitialize();
    this->AddCallback("on_find_friend", &FriendListPopulator::OnFindFriend);
    this->AddCallback("on_avatar_clicked", [this] { ViewManager::Instance().PresentView(profileMiniView); });
    this->AddCallback("on_chat", [this] { ViewManager::Instance().PresentView(privateChatView); });
}

template <class Base>
void FriendListPopulator<Base>::StartRuntimePopulating() {
    Base::StartRuntimePopulating();
    onlinePoll = this->StartRoutine(OnlineFriendStatusPollingUtils::PollOnlineStatus());
}

template <class Base>
void FriendListPopulator<Base>::StopRuntimePopulating() {
    Base::StopRuntimePopulating();
    // Empties the handle too, so that no reference to the stopped routine is kept.
    this->StopRoutine(std::exchange(onlinePoll, nullptr));
}

template <class Base>
void FriendListPopulator<Base>::OnFindFriend() {
    // Opens the chat on the page of the player's city, where the player can meet others, and not on the page with
    // private messages, which lists only friends.
    ChatStore::Instance().lastChannelViewedIndex = static_cast<int>(UIChatChannel::Global);
    ViewPresentorUtility::PresentViewInFront(chatDialogView);
}

// Reduces either kind of context to a user id. An object of another type opens no profile.
template <class Base>
void FriendListPopulator<Base>::OnAvatarClicked(int /*avatarId*/, const Ref<Object>& context) {
    const auto showProfile = [this](int userId) {
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(userId));
    };
    // The context is a relationship in a list of friends or requests, and an `OtherUser` in the results of a search.
    if (const Ref<Relationship> relationship = context.As<Relationship>())
        showProfile(relationship->userId);
    else if (const Ref<OtherUser> found = context.As<OtherUser>(); found && found->user)
        showProfile(found->user->userId);
}

template <class Base>
void FriendListPopulator<Base>::OnChat(int userId) {
    // The id becomes the argument that tells the view whose conversation to show.
    ViewPresentorUtility::PresentViewInFront(privateChatView, {userId});
}

// A further base class needs its own instantiation here, or the functions of its
// `FriendListPopulator` won't link.
template class FriendListPopulator<TabMetricsViewPopulator>;
template class FriendListPopulator<ViewWidgetPopulator>;

} // namespace Pellory
