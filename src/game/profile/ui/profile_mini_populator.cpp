/*
 * Drives the profile view of one player, either the local one or someone else. The BuildArgs
 * overloads turn what the caller knows, from a full record down to a name in a chat message, into
 * a list that RuntimeSetup reads by position to fill the view at once. StartRuntimePopulating
 * subscribes to the stores and, unless a full record came along, has LoadFullProfile fetch one,
 * which leads to PopulateFullProfile. The id is known from the start, while the user and the full
 * record can be null until then. The wall is a separate part to which this class forwards events.
 */
#include "game/profile/ui/profile_mini_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/account/ui/status_change_popup_populator.h"
#include "game/chat/model/announcement_extension.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_api.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/model/status_message.h"
#include "game/chat/model/wall.h"
#include "game/chat/records/chat_message.h"
#include "game/chat/ui/friends/ui_relationship_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/user_widget_data_factory.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/common/unfolding/unfolding_store.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/stores/user_store.h"
#include "game/events/records/leaderboard_entry.h"
#include "game/groups/records/group.h"
#include "game/groups/records/group_role.h"
#include "game/groups/ui/choose_gift_populator.h"
#include "game/groups/ui/gifts/gift_service.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/home/model/home_site.h"
#include "game/profile/ui/profile_manage_menu_child_populator.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_store.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/march.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/fields.h"
#include "runtime/text.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/collections/enhanced_grid_widget.h"

namespace Pellory {
namespace {

// Fills the view with what is known before the server has answered. It shares keys such as
// "group_name_text" and "avatar" with PopulateUser and PopulateFullProfile, so the real values
// replace these later.
DictionaryRef PlaceholderProfile(const std::string& username, int avatarId, const std::string& groupName = {},
                                 const std::optional<std::string>& groupTag = {}) {
    return {{"username_text", username},
            {"group_name_text", groupName},
            {"group_tag_text", groupTag},
            {"is_in_group", false}, // Until the player's record is known.
            {"avatar", AvatarWidgetPopulator::PopulateWidgetData(avatarId)},
            {"avatar_half_body", HalfBodyAvatarWidgetPopulator::PopulateWidgetData(avatarId)}};
}

// A missing amount gives an empty text instead of a 0. The argument has to be an optional itself,
// because the number type can't be deduced from a plain number.
template <class Number>
std::string FormatShortened(std::optional<Number> amount) {
    return amount ? LocalizationUtility::FormatDecimal(*amount, NameOfNumber::k_KILO) : "";
}

} // namespace

// The user inside must not be null, since its id is read here. Only this overload spares the view
// the request for the full profile.
ListRef ProfileMiniPopulator::BuildArgs(const Ref<OtherUser>& otherUser) {
    return {otherUser->user->userId, otherUser};
}

ListRef ProfileMiniPopulator::BuildArgs(const Ref<User>& user, RealmCoordinate coordinate) {
    // The null keeps the third place occupied, so that the coordinate lands at index 3, where
    // RuntimeSetup looks for it.
    return {user->userId, user, /*placeholder=*/nullptr, Value::Box(coordinate)};
}

ListRef ProfileMiniPopulator::BuildArgs(const March& march) {
    const int avatarId = march.InitiatorAvatarInfo().value_or(AvatarInfo()).avatarId;
    return {march.ownerUserId, /*user=*/nullptr,
            PlaceholderProfile(march.ownerUsername, avatarId, march.ownerGroupName)};
}

ListRef ProfileMiniPopulator::BuildArgs(const ChatMessage& message) {
    const bool isAnnouncement = ChatMessageExtension::IsAnnouncement(message);
    const auto [groupTag, username] = UserExtension::SplitTagAndUsername(
        isAnnouncement ? AnnouncementExtension::GetAnnouncementUsername(message) : message.username);
    const int avatarId = ChatMessageExtension::GetUserAvatarId(message, /*useCache=*/true).value_or(0);
    // An announcement can be about a player, and the view then shows this player's profile.
    return {isAnnouncement ? AnnouncementExtension::GetAnnouncementUserId(message) : message.userId, /*user=*/nullptr,
            PlaceholderProfile(username, avatarId, /*groupName=*/"", groupTag)};
}

void ProfileMiniPopulator::Describe(Fields<ProfileMiniPopulator>& fields) {
    using Self = ProfileMiniPopulator;
    // Data refers to the fields by these names, some of which differ from the members:
    // "manageMenuView" fills manageMenuChildView. A member can be renamed freely, but a changed
    // text here no longer matches existing data.
    fields.Inherit<ViewWidgetPopulator>()
        .Add("wall", &Self::wall)
        .Add("avatarSelectionView", &Self::avatarSelectionView)
        .Add("nameEditView", &Self::nameEditPopupView)
        .Add("statusEditView", &Self::statusEditPopupView)
        .Add("groupView", &Self::groupView)
        .Add("privateChatView", &Self::privateChatView)
        .Add("manageMenuView", &Self::manageMenuChildView)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("chooseGiftView", &Self::chooseGiftView);
}

void ProfileMiniPopulator::RuntimeInitialize() {
    using Self = ProfileMiniPopulator;
    // The state of the request, such as a failure, is written into the profile's widget data.
    profileRequest.Add(ProfileWidgetData());
    AddCallback("on_avatar_clicked", &Self::OnAvatarClicked);
    AddCallback("on_message", &Self::OnMessage);
    AddCallback("on_block", [this] { UIRelationshipService::Block(userId); });
    AddCallback("on_unblock", [this] { UIRelationshipService::Unblock(userId); });
    AddCallback("on_view_group", &Self::OnViewGroup);
    AddCallback("on_add_friend", [this] { UIRelationshipService::AddFriend(userId); });
    AddCallback("on_cancel_request", [this] { UIRelationshipService::CancelRequest(userId); });
    AddCallback("on_manage", &Self::OnManage);
    AddCallback("on_go_to", &Self::OnGoTo);
    AddCallback("on_view_home", [this] { VisitHome(/*onArrived=*/{}); });
    AddCallback("on_edit_avatar", &Self::OnEditAvatar);
    AddCallback("on_edit_name", [this] { ViewManager::Instance().PresentView(nameEditPopupView); });
    // The popup gets the message with its line breaks and hands the new one to SetStatusMessage,
    // so the profile shows it without another request.
    AddCallback("on_edit_status", [this] {
        ViewManager::Instance().PresentView(statusEditPopupView,
                                            StatusChangePopupPopulator::BuildArgs(
                                                currentStatusMessage, {this, &ProfileMiniPopulator::SetStatusMessage}));
    });
    AddCallback("on_gift", &Self::OnGift);

    wall.Initialize({this, &Self::SetDirty});
    // Where an event of the wall carries a value, it is unpacked here into the type that the wall
    // expects. Only a report passes the whole list on.
    AddCallback("on_after_wall_reload",
                [this](const ListRef& args) { wall.OnAfterReload(args[0].As<Handle<EnhancedGridWidget>>()); });
    AddCallback("on_post_wall_comment", [this](const ListRef& args) { wall.OnPost(args[0].As<std::string>()); });
    AddCallback("on_wall_edit_toggle", [this] { wall.OnEditToggle(); });
    AddCallback("on_comment_selected", [this](const ListRef& args) { wall.OnCommentSelected(args[0].As<int>()); });
    AddCallback("on_select_all_comments", [this] { wall.OnSelectAll(); });
    AddCallback("on_delete_selected_comments", [this] { wall.OnDeleteSelected(); });
    AddCallback("on_message_clicked",
                [this](const ListRef& args) { wall.OnMessageClicked(args[0].As<Ref<WallComment>>()); });
    AddCallback("on_report_clicked", [this](const ListRef& args) { wall.OnReportClicked(args); });
}

// These versions open the views without arguments and skip the checks that OnMessage and
// OnViewGroup make, so they need no loaded player.
void ProfileMiniPopulator::DesignerInitialize() {
    ViewWidgetPopulator::DesignerInitialize();
    AddCallback("on_message", [this] { ViewManager::Instance().PresentView(privateChatView); });
    AddCallback("on_view_group", [this] { ViewManager::Instance().PresentView(groupView); });
    AddCallback("on_manage", &ProfileMiniPopulator::OnManage);
}

// Adds empty tabs until the index exists. Asking for tab 2 of an empty list adds tabs 0, 1 and 2,
// and a later request for tab 1 finds the one already there. The method is const, yet it changes
// the contents of the widget data.
DictionaryRef ProfileMiniPopulator::GetOrAddTabContents(int tab) const {
    if (!widgetData.Contains(TABS_KEY))
        widgetData[TABS_KEY] = ListRef();
    const ListRef tabs = widgetData.At(TABS_KEY).AsList();
    while (tabs.Count() <= tab)
        tabs.Add(DictionaryRef{{TAB_CONTENT_KEY, DictionaryRef()}});
    return tabs[tab].Get(TAB_CONTENT_KEY).AsDictionary();
}

void ProfileMiniPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, userId);
    // The second argument can be an `OtherUser` or a `User`. The third one can be widget data with which the profile is
    // filled at first.
    fullProfile = args.Get(1).AsOrDefault<Ref<OtherUser>>();
    // A full record brings its own user. Otherwise a plain user record is taken, which is null if
    // the caller only knew a name, as with a march or a message.
    user = fullProfile ? fullProfile->user : args.Get(1).AsOrDefault<Ref<User>>();
    const DictionaryRef profile = ProfileWidgetData();
    const Value& placeholder = args.Get(2);
    // Without a placeholder the name starts empty and the avatar id at 0, so that those keys hold
    // values before anything is loaded.
    const DictionaryRef initialProfile =
        placeholder.IsDictionary() ? placeholder.AsDictionary() : PlaceholderProfile(/*username=*/"", /*avatarId=*/0);
    for (const auto& [key, value] : initialProfile)
        profile[key] = value;
    // Only the overload with a coordinate passes a fourth argument, so the count tells whether
    // there is a place to go to.
    const bool hasCoordinates = args.Count() > 3;
    if (hasCoordinates)
        realmCoordinate = args[3].As<RealmCoordinate>();
    profile["has_coordinates"] = hasCoordinates;
    profile["is_loaded"] = false;
    profile["friends_amount"] = "";
}

void ProfileMiniPopulator::StartRuntimePopulating() {
    using Self = ProfileMiniPopulator;
    // Comes first because SetStatusMessage and OnEditAvatar depend on it, and the former can run
    // from within this method.
    isOwnUser = userId == UserStore::Instance().UserId();
    ProfileWidgetData()["is_player_owner"] = isOwnUser;
    auto& unfoldings = UnfoldingStore::Instance().userUnfoldings;
    CallNowAndOnChange(&Self::OnUnfoldingsUpdate, KeyIn(unfoldings, UnfoldingStep::GIFTING_VISIBLE),
                       KeyIn(unfoldings, UnfoldingStep::GIFTING));
    // Runs at once, so on the player's own profile the user comes from the store even if the
    // caller passed none. Later changes to that record then show up while the view is open.
    if (isOwnUser)
        CallNowAndOnChange(&Self::OnGameUserUpdate, UserStore::Instance().observableGameUser);
    CallNowAndOnChange(&Self::OnBlockedUpdate, KeyIn(BlockStore::Instance().blockedUsers, userId));
    CallNowAndOnChange(&Self::OnFollowedUpdate, KeyIn(RelationshipStore::Instance().followed, userId));
    // Friends are players who follow each other, so their number can change together with `followed`.
    CallNowAndOnChange(&Self::LoadFriendsCount, RelationshipStore::Instance().followed);
    // With a full record no request is needed. With a plain user, the view shows that much while
    // the rest loads.
    if (fullProfile) {
        PopulateFullProfile();
    } else {
        if (user)
            PopulateUser();
        LoadFullProfile();
    }
    // The wall needs only the id, so it doesn't wait for the profile.
    wall.Show(userId, WallWidgetData());
}

void ProfileMiniPopulator::OnGameUserUpdate() {
    user = UserStore::Instance().GetGameUser();
    PopulateUser();
}

void ProfileMiniPopulator::OnBlockedUpdate() {
    ProfileWidgetData()["is_blocked"] = BlockStoreUtils::IsBlockedUser(userId);
}

void ProfileMiniPopulator::OnFollowedUpdate() {
    const Ref<Relationship> relationship = RelationshipStore::Instance().followed.Get(userId);
    // Kept in a field too, because OnMessage refuses a chat with someone who isn't a friend.
    isFriend = relationship && RelationshipExtension::IsFriend(*relationship);
    ProfileWidgetData()["is_friend"] = isFriend;
    ProfileWidgetData()["is_sent_request"] =
        relationship && RelationshipExtension::HasOutgoingFriendRequest(*relationship);
}

void ProfileMiniPopulator::LoadFriendsCount() {
    const auto onCount = [this](const Ref<FriendsCountPacket>& packet) {
        ProfileWidgetData()["friends_amount"] = ToText(packet->friendsCount);
        SetDirty();
    };
    // `retry` repeats the call a few times if no answer arrives. If it still fails, `RetryLater` usually makes it again
    // after some seconds.
    RelationshipAPI::GetFriendsCount(userId, {this, onCount},
                                     RetryLater({this, &ProfileMiniPopulator::LoadFriendsCount}), /*retry=*/true);
}

void ProfileMiniPopulator::OnUnfoldingsUpdate() {
    ProfileWidgetData()["is_gift_visible"] = GiftService::IsGiftingVisible();
    ProfileWidgetData()["can_gift"] = GiftService::IsGiftingUnfolded();
}

// The user must not be null here. The wall gets the same preview as the profile, because it has
// widget data of its own.
void ProfileMiniPopulator::PopulateUser() {
    const DictionaryRef profile = ProfileWidgetData();
    UserWidgetDataFactory::PopulateUserPreview(WallWidgetData(), user);
    UserWidgetDataFactory::PopulateUserPreview(profile, user);
    profile["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user->avatarId);
    profile["avatar_half_body"] = HalfBodyAvatarWidgetPopulator::PopulateWidgetData(user->avatarId);
    // On the player's own profile, `user` can be the record from `UserStore`, which has no power. This then takes the
    // power from `fullProfile`.
    const bool isPowerMissing = !user->power && fullProfile;
    // If neither record has a power, the text stays empty. With no power in the user and 1200 in
    // the full record, 1200 is the number that gets formatted.
    profile["might_text"] = FormatShortened(isPowerMissing ? fullProfile->user->power : user->power);
    SetDirty();
}

void ProfileMiniPopulator::LoadFullProfile() {
    const auto onAnswer = [this](const Ref<OtherUserPacket>& packet) {
        if (!packet->otherUser || !packet->otherUser->user)
            return;
        // The user is replaced along with the full record. On the player's own profile, the next
        // change in UserStore sets it back to the store's record.
        fullProfile = packet->otherUser;
        user = fullProfile->user;
        PopulateFullProfile();
    };
    // With `call`, the view can show that the profile is being loaded, or that this has failed. If the call fails in
    // spite of its option `retry`, it is usually repeated later.
    const auto call = profileRequest.TrackCall(/*repeatAfterFailure=*/{this, &ProfileMiniPopulator::LoadFullProfile});
    UserAPI::GetOtherUserPacket(userId, {this, call.OnSuccess(onAnswer)}, {this, call.OnFailure()}, /*retry=*/true);
}

void ProfileMiniPopulator::PopulateFullProfile() {
    // The view only shows the state of the request while the profile is empty.
    profileRequest.SetIsEmpty(/*isEmpty=*/false);
    PopulateUser();
    const DictionaryRef profile = ProfileWidgetData();
    const Ref<UserGroupInfo>& group = fullProfile->groupInfo;
    // Stays null for a player without a group, and the fields of the role then become false and
    // empty.
    const Ref<GroupRole> role = group ? GroupExtension::GetGroupRole(group->role) : nullptr;
    // New members have the starting role, which isn't shown.
    profile["has_group_role"] = role && !GroupRoleExtension::IsStarting(*role);
    profile["group_role_text"] = role ? role->name : "";
    if (role)
        role->style.CopyTo(profile);
    profile["group_name_text"] = group ? group->groupName : "";
    profile["group_tag_text"] = group ? group->groupTag : "";
    profile["home_level"] = fullProfile->user->townhallLevel;
    // A player without a home world is shown with the current world.
    const int homeWorldId = fullProfile->user->homeWorldId.value_or(RealmStore::Instance().CurrentWorldId());
    profile["shard_text"] = ToText(homeWorldId);

    const Ref<UserLeaderboardInfo>& leaderboardInfo = fullProfile->userLeaderboardInfo;
    profile["user_score_text"] =
        leaderboardInfo ? LocalizationUtility::FormatTruncatedDecimal(leaderboardInfo->score, /*shortenDecimal=*/true,
                                                                      /*shortenToKilo=*/true)
                        : "";
    profile["user_rank_text"] = leaderboardInfo ? FormatShortened(leaderboardInfo->rank) : "";

    // An empty status gives the fields values until LoadStatusMessage has its answer. For another
    // player, this keeps the line hidden meanwhile.
    SetStatusMessage("");
    LoadStatusMessage();
    profile["is_loaded"] = true;
    SetDirty();
}

void ProfileMiniPopulator::LoadStatusMessage() {
    const auto onStatus = [this](const Ref<StatusMessage>& status) { SetStatusMessage(status->message); };
    StatusAPI::GetStatusMessage(userId, {this, onStatus},
                                RetryLater({this, &ProfileMiniPopulator::PopulateFullProfile}),
                                /*retry=*/true);
}

void ProfileMiniPopulator::SetStatusMessage(const std::string& message) {
    // The original keeps its line breaks for the popup that edits it, while the view shows a
    // single line.
    currentStatusMessage = message;
    // The order matters: "a\r\nb" becomes "a b". Replacing "\n" first would leave the "\r" behind.
    ProfileWidgetData()["status_text"] = ReplaceAll(ReplaceAll(message, "\r\n", " "), "\n", " ");
    ProfileWidgetData()["has_status"] = !IsBlank(message);
    // A blank status hides the line for other players, but not on the player's own profile.
    ProfileWidgetData()["show_status_text"] = isOwnUser || !IsBlank(message);
    SetDirty();
}

void ProfileMiniPopulator::OnAvatarClicked(const ListRef& args) {
    const auto other = args.Get(1).AsOrDefault<Ref<User>>();
    if (other && other->userId != UserStore::Instance().UserId())
        ViewManager::Instance().PresentView(profileMiniView, BuildArgs(other));
}

void ProfileMiniPopulator::OnMessage() {
    // The flag follows the store, so becoming friends while the view is open unlocks the chat.
    if (!isFriend)
        return PelloryToastManager::Instance().ShowToastToPlayer(ToastType::Generic,
                                                                 LocalizedString("You need to be friends to chat!"));
    ViewPresentorUtility::PresentViewInFront(privateChatView, {userId});
}

void ProfileMiniPopulator::OnViewGroup() {
    ViewManager::Instance().DismissAllViewsInViewLayer(GetViewController()->viewHash);
    // The user can still be null while the profile loads, and the group id is empty for a player
    // without a group. Both are checked before the id is used.
    if (user && user->groupId)
        ViewPresentorUtility::PresentViewInFront(groupView, GroupInfoPopulator::BuildArgs(*user->groupId));
}

void ProfileMiniPopulator::OnManage() {
    // The same button opens and closes the menu, and manageChildViewHash tells which is due. No
    // actions are passed; this view follows blocks and friendships through the stores.
    ProfileManageMenuChildPopulator::Toggle(manageChildViewHash, *this, manageMenuChildView, userId, user);
}

void ProfileMiniPopulator::OnGoTo() {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    // Without a coordinate or outside the realm scene there is nowhere to move, and the view stays
    // open.
    if (realmCoordinate == RealmCoordinate::Empty() || !scene)
        return;
    const Vector3 position = RealmUtility::RealmCoordinateToRealmPosition(realmCoordinate);
    const bool hasClosedMinimap = scene->SetRealmDisplayMode(RealmDisplayMode::DEFAULT, /*animated=*/true,
                                                             /*interruptAnimation=*/false, position);
    // The camera already moves to the position if the minimap closes.
    if (!hasClosedMinimap)
        RealmService::GoToRealmLocation(realmCoordinate.x, realmCoordinate.y);
    DismissView();
}

// The gift view needs the full record of the host. While that is missing, VisitHome returns at
// once and the callback never runs, so no null host is passed on.
void ProfileMiniPopulator::OnGift() {
    // If the player can't send gifts yet, this usually shows a view that says why.
    const bool isGiftingLocked = GiftService::DisplayViewIfGiftingNotUnfolded();
    if (isGiftingLocked)
        return;
    // A gift is chosen in the home of the player who receives it. This view is already closed then, so the callback
    // must not use `this`.
    VisitHome([view = chooseGiftView, host = fullProfile] {
        ViewManager::Instance().PresentView(view, ChooseGiftPopulator::BuildArgs(host));
    });
}

void ProfileMiniPopulator::VisitHome(const Completion<>& onArrived) {
    // The home is built from the full record, so there is nothing to visit until it has loaded.
    if (!fullProfile)
        return;
    SceneTransitionController::Instance().TransitionToHomeSite(New<HomeSite>(fullProfile), /*onStart=*/{},
                                                               /*onVisible=*/{}, onArrived);
    // Closes this view and others, because they would cover the home.
    ViewManager::Instance().DismissAllViewsInLayersBelowViewLayer(GetViewController()->viewHash);
    // Comes last, because the call before still needs the controller of this view.
    DismissView();
}

void ProfileMiniPopulator::OnEditAvatar() {
    // A tap on someone else's profile does nothing here.
    if (isOwnUser)
        ViewManager::Instance().PresentView(avatarSelectionView);
}

const Registration profileMiniPopulator([](TypeRegistry& types) { types.Add<ProfileMiniPopulator>(); });

} // namespace Pellory
