/*
 * Fills the menu of a player's home from two sources that arrive at different times: the site's
 * record, which is there from the start, and the owner's record, which is requested from the
 * server. The base class passes on site changes through `UpdateTargetName`, while the reply comes
 * in through `OnOtherUserUpdate`; both end in the same group and leaderboard updates. The block
 * list, the relationships and a timer refresh their own entries. Clicks read `targetSite` and
 * `siteOwner` at that moment, and all three kinds of march go through `SendMarch`.
 */
#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/chat/model/block_store.h"
#include "game/chat/model/relationship_store.h"
#include "game/chat/ui/friends/ui_relationship_service.h"
#include "game/chat/ui/share_coordinate_child_populator.h"
#include "game/common/attributes/attribute_service.h"
#include "game/common/player_facing_errors.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/ui_unfolding_service.h"
#include "game/common/unfolding/unfolding_service.h"
#include "game/core/api/user_api.h"
#include "game/core/records/other_user.h"
#include "game/core/records/user.h"
#include "game/core/stores/config_store.h"
#include "game/events/records/leaderboard_entry.h"
#include "game/groups/model/group_service.h"
#include "game/groups/records/group.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/heroes/ui/ui_hero_service.h"
#include "game/home/model/home_site.h"
#include "game/profile/ui/profile_manage_menu_child_populator.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/records/site.h"
#include "game/realm/records/world_pve.h"
#include "game/realm/ui/cities/site_selection_overlay_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "game/realm/ui/march/march_widget_data.h"
#include "runtime/fields.h"
#include "runtime/format.h"
#include "ui/views/view_hash.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// The menu of a player's home, with what the player can do about the home and its owner.
class PlayerSiteSelectionOverlayPopulator final : public SiteSelectionOverlayPopulator {
public:
    static void Describe(Fields<PlayerSiteSelectionOverlayPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void AddCallbacks() override;
    void StartRuntimePopulating() override;

    void OnCheckoutClicked() override;
    void UpdateTargetName() override;
    void OnCauseDramaClicked() override;
    void OnGroupDramaClicked() override;

private:
    void ObserveOwner();
    void LoadOwner();
    void OnBlockedUserUpdate();
    void OnRelationshipUpdate();
    void OnOtherUserUpdate(const Ref<OtherUserPacket>& packet);
    void UpdateGroupInfo();
    void UpdateLeaderboardInfo();
    void UpdateDramaInfo();

    bool TargetMeetsMinLevelForSoloPvp() const;
    bool TargetMeetsMinLevelForRallyPvp() const;
    bool IsTargetUserBlocked() const;

    void OnJoinDefenseClicked();
    /// Opens the dialog that sends a hero. If this would break the player's shield, the player is asked first.
    void SendMarch(Intent intent, MarchDisplaySetting::ShieldBreakType shieldBreak);
    void OnMySecurityClicked();
    void OnViewProfile();
    void OnMessageClicked();
    void OnManage();
    void OnViewGroup();
    void OnViewHome();

    ViewLayerPair userCityPreviewLayerPair;
    ViewLayerPair privateChatViewLayerPair;
    ViewLayerPair groupViewLayerPair;
    ViewLayerPair profileMiniViewPair;
    ViewLayerPair securityViewPair;
    Ref<MarchDisplaySetting> marchSettings;
    ViewLayerPair manageMenuChildView;
    LocalizedString minTargetLevelNotMetMessageFormat = "Your target needs to have at least Living Room Lv {0}";

    /// The owner of the home. Null until the server has sent the record.
    Ref<OtherUser> siteOwner;
    std::optional<ViewHash> manageChildViewHash;
};

using ShieldBreakType = MarchDisplaySetting::ShieldBreakType;

/// Creates a record of the home's owner from the values that the site contains.
Ref<User> OwnerOf(const Site& site) {
    // Reads `ownerUserId` without a check, so the caller must first make sure that the site has an
    // owner, as `OnManage` does.
    const Ref<User> owner = New<User>();
    owner->userId = *site.ownerUserId;
    owner->username = site.ownerUsername;
    // A site without avatar info gets the avatar id of a default `AvatarInfo`.
    owner->avatarId = site.OwnerAvatarInfo().value_or(AvatarInfo()).avatarId;
    owner->groupId = site.ownerGroupId;
    owner->groupTag = site.OwnerGroupTag();
    return owner;
}

} // namespace

void PlayerSiteSelectionOverlayPopulator::RuntimeInitialize() {
    using Self = PlayerSiteSelectionOverlayPopulator;
    SiteSelectionOverlayPopulator::RuntimeInitialize();
    // Stays false until `OnOtherUserUpdate` has accepted a packet. The entries that come from the
    // site's record don't wait for this.
    widgetData["is_loaded"] = false;
    AddCallback("join_defense_btn", &Self::OnJoinDefenseClicked);
    AddCallback("on_open_security", &Self::OnMySecurityClicked);
    AddCallback("on_avatar_clicked", [this] { OnViewProfile(); });
    AddCallback("on_message", &Self::OnMessageClicked);
    // Wraps an action that needs nothing but the owner's id. The id is read at the click and not
    // at registration, because `targetSite` is replaced when the site changes. At a home without
    // an owner the click does nothing.
    const auto addOwnerCallback = [this](const char* name, void (*action)(int userId)) {
        AddCallback(name, [this, action] {
            if (targetSite->HasOwner())
                action(*targetSite->ownerUserId);
        });
    };
    // A lambda without captures converts to the plain function pointer that `addOwnerCallback`
    // takes.
    addOwnerCallback("on_block", [](int userId) { UIRelationshipService::Block(userId); });
    addOwnerCallback("on_unblock", &UIRelationshipService::Unblock);
    addOwnerCallback("on_add_friend", &UIRelationshipService::AddFriend);
    addOwnerCallback("on_cancel_request", &UIRelationshipService::CancelRequest);
    AddCallback("on_manage", &Self::OnManage);
    AddCallback("on_view_home", &Self::OnViewHome);
}

void PlayerSiteSelectionOverlayPopulator::AddCallbacks() {
    // The base registers the two drama buttons, which lead to `OnCauseDramaClicked` and
    // `OnGroupDramaClicked` here.
    SiteSelectionOverlayPopulator::AddCallbacks();
    AddCallback("on_view_group", &PlayerSiteSelectionOverlayPopulator::OnViewGroup);
}

void PlayerSiteSelectionOverlayPopulator::StartRuntimePopulating() {
    // Must come first: the base fills the menu through `UpdateTargetName` and may swap
    // `targetSite` for the newer record from the store, which the code below then uses.
    SiteSelectionOverlayPopulator::StartRuntimePopulating();
    // Without a site the base has already dismissed the view, and all that follows dereferences
    // `targetSite`.
    if (!targetSite)
        return;
    if (targetSite->HasOwner())
        ObserveOwner();
    // Updates the menu every second, because a shield can end without a change of the site's record.
    CallNowAndOnChange(&PlayerSiteSelectionOverlayPopulator::UpdateDramaInfo, TimerObservations::Ticks);
}

void PlayerSiteSelectionOverlayPopulator::ObserveOwner() {
    using Self = PlayerSiteSelectionOverlayPopulator;
    // The id can be read once for all observations, because the base ignores a new site record
    // whose owner differs. The owner therefore stays the same for as long as the menu is open. The
    // caller has checked that there is one.
    const int ownerId = *targetSite->ownerUserId;
    CallNowAndOnChange(&Self::OnBlockedUserUpdate, KeyIn(BlockStore::Instance().blockedUsers, ownerId));
    CallNowAndOnChange(&Self::OnRelationshipUpdate, KeyIn(RelationshipStore::Instance().followed, ownerId));
    LoadOwner();
}

void PlayerSiteSelectionOverlayPopulator::LoadOwner() {
    using Self = PlayerSiteSelectionOverlayPopulator;
    // `LoadOwner` is also what `RetryLater` gets, so a later attempt goes through this same method
    // and builds the request again.
    UserAPI::GetOtherUserPacket(*targetSite->ownerUserId, {this, &Self::OnOtherUserUpdate},
                                RetryLater({this, &Self::LoadOwner}), /*retry=*/true);
}

// `UpdateTargetName` writes the same entry, since the block list and the site change independently
// of each other.
void PlayerSiteSelectionOverlayPopulator::OnBlockedUserUpdate() {
    widgetData["is_blocked"] = IsTargetUserBlocked();
}

void PlayerSiteSelectionOverlayPopulator::OnRelationshipUpdate() {
    // A user without an entry in the store gives null here, and then both flags become false.
    const Ref<Relationship> relationship = RelationshipStore::Instance().followed.Get(*targetSite->ownerUserId);
    widgetData["is_friend"] = relationship && RelationshipExtension::IsFriend(*relationship);
    widgetData["is_sent_request"] = relationship && RelationshipExtension::HasOutgoingFriendRequest(*relationship);
}

void PlayerSiteSelectionOverlayPopulator::OnOtherUserUpdate(const Ref<OtherUserPacket>& packet) {
    // Drops a packet that lacks the user, which leaves `siteOwner` and `is_loaded` as they were.
    // This keeps the rule that `siteOwner->user` is set whenever `siteOwner` is, on which
    // `OnManage` relies.
    if (!packet->otherUser || !packet->otherUser->user)
        return;
    // Has to be stored before the two updates below, because they take the group name, the score
    // and the rank from it.
    siteOwner = packet->otherUser;
    widgetData["is_loaded"] = true;
    UpdateGroupInfo();
    UpdateLeaderboardInfo();
    // After `UpdateTargetName` the base calls this itself, but the server's reply doesn't come
    // through the base.
    SetDirty();
}

void PlayerSiteSelectionOverlayPopulator::UpdateTargetName() {
    // The base class also calls this for changes of the site. This menu shows more of the site's record than the name.
    widgetData["username_text"] = targetSite->ownerUsername;
    widgetData["realm_coordinates"] = RealmCoordinateChildPopulator::Populate(targetSite->Coordinate());
    widgetData["share_coordinate"] = ShareCoordinateChildPopulator::Populate(targetSite);
    widgetData["is_self"] = targetSite->OwnedByMe();
    widgetData["is_blocked"] = IsTargetUserBlocked();
    widgetData["avatar"] = MarchWidgetData::Avatar(targetSite->OwnerAvatarInfo(), targetSite);
    // These two combine the site with `siteOwner`, so they run here and again when the owner's
    // record arrives. Until then they write placeholders or empty texts.
    UpdateGroupInfo();
    UpdateLeaderboardInfo();
    UpdateDramaInfo();
}

// The tag and the membership flags come from the site and are right at once. Only the name needs
// the owner's record.
void PlayerSiteSelectionOverlayPopulator::UpdateGroupInfo() {
    widgetData["group_tag"] = targetSite->OwnerGroupTag();
    const bool isInMyCrew = GroupService::IsMyGroup(targetSite->ownerGroupId);
    widgetData["is_group_member"] = isInMyCrew;
    widgetData["is_in_group"] = targetSite->ownerGroupId.has_value();
    // Without an owner no record will ever be requested, so the name is left unwritten instead of
    // showing a loading text that would never go away.
    if (!targetSite->HasOwner())
        return;
    // The view only shows this name if the owner is in a crew.
    const Ref<UserGroupInfo> group = siteOwner ? siteOwner->groupInfo : nullptr;
    widgetData["group_name_text"] =
        group && !group->groupName.empty() ? group->groupName : LocalizedString("Loading...").ToString();
}

// The score and the rank are independent: an owner with a score but no rank gets a status text and
// an empty rank text. Both are empty while `siteOwner` is null.
void PlayerSiteSelectionOverlayPopulator::UpdateLeaderboardInfo() {
    const Ref<UserLeaderboardInfo> leaderboardInfo = siteOwner ? siteOwner->userLeaderboardInfo : nullptr;
    widgetData["user_status_text"] = leaderboardInfo ? LocalizationUtility::FormatDecimal(leaderboardInfo->score) : "";
    widgetData["user_rank_text"] =
        leaderboardInfo && leaderboardInfo->rank ? LocalizationUtility::FormatDecimal(*leaderboardInfo->rank) : "";
}

void PlayerSiteSelectionOverlayPopulator::UpdateDramaInfo() {
    widgetData["is_shielded"] = targetSite->IsShielded();
    // Looks only for a march of the player with the reinforcing intent, so a march sent here for
    // drama doesn't count as defence.
    widgetData["is_defended_by_me"] =
        RealmService::GetUserMarchToSite(targetSite->Key(), {Intent::DEFENSIVE_REINFORCE}) != nullptr;
    widgetData["is_solo_pvp_enabled"] = ConfigStore::Config().soloPvpEncounterEnabled;
    // Joins a condition on the target with one on the player's own progress. `OnCauseDramaClicked`
    // tests the two separately, so that it can tell the player which one failed.
    widgetData["can_solo_pvp"] =
        TargetMeetsMinLevelForSoloPvp() && UnfoldingService::IsUnfolded(UnfoldingStep::SOLO_PVP_ENCOUNTER);
    widgetData["can_rally_pvp"] = TargetMeetsMinLevelForRallyPvp() && AttributeService::IsPvpRallyUnlocked();
}

bool PlayerSiteSelectionOverlayPopulator::TargetMeetsMinLevelForSoloPvp() const {
    // An unknown level counts as 0. With a minimum of 6, a home at level 6 passes, while one at
    // level 5 or without a level fails.
    return targetSite->level.value_or(0) >= ConfigStore::Config().minSoloPvpEncounterTargetLevel;
}

bool PlayerSiteSelectionOverlayPopulator::TargetMeetsMinLevelForRallyPvp() const {
    // Has its own minimum, so the same home can be open to one kind of drama and closed to the
    // other.
    return targetSite->level.value_or(0) >= ConfigStore::Config().minRallyPvpEncounterTargetLevel;
}

bool PlayerSiteSelectionOverlayPopulator::IsTargetUserBlocked() const {
    // `HasOwner` must stay on the left, because it guards the dereference of the id.
    return targetSite->HasOwner() && BlockStoreUtils::IsBlockedUser(*targetSite->ownerUserId);
}

void PlayerSiteSelectionOverlayPopulator::OnCheckoutClicked() {
    ViewManager::Instance().PresentView(userCityPreviewLayerPair, {targetSite});
}

// Checks the target's level before the player's own progress, and each failed check ends the click
// with its own message. With a minimum of 8, the toast asks for "Living Room Lv 8". A preview
// skips both checks, as they need a site.
void PlayerSiteSelectionOverlayPopulator::OnCauseDramaClicked() {
    if (!useDesignerData) {
        if (!TargetMeetsMinLevelForSoloPvp())
            return PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::SoloPvpError,
                Format(minTargetLevelNotMetMessageFormat, ConfigStore::Config().minSoloPvpEncounterTargetLevel));
        // A true result means that the click has been dealt with, so no hero is chosen.
        if (UIUnfoldingService::DisplayViewIfNotUnfolded(UnfoldingStep::SOLO_PVP_ENCOUNTER))
            return;
    }
    SendMarch(Intent::SOLO_PVP, ShieldBreakType::DRAMA);
}

void PlayerSiteSelectionOverlayPopulator::OnGroupDramaClicked() {
    // Here the player's own unlock comes before the target's level, the other way round than for
    // solo drama. A player without the unlock gets the alert that leads to the research list,
    // whatever the level of the home.
    if (!useDesignerData) {
        if (!AttributeService::IsPvpRallyUnlocked())
            return ShowRallyLockedAlert();
        if (!TargetMeetsMinLevelForRallyPvp())
            return PelloryToastManager::Instance().ShowToastToPlayer(
                ToastType::RallyPvpError,
                Format(minTargetLevelNotMetMessageFormat, ConfigStore::Config().minRallyPvpEncounterTargetLevel));
    }
    SendMarch(Intent::RALLY_PVP, ShieldBreakType::DRAMA); // In a preview, this only opens the next view.
}

void PlayerSiteSelectionOverlayPopulator::OnJoinDefenseClicked() {
    // Helping to defend has no level or unlock check of its own. The separate shield type lets the
    // question about the shield differ from the one for drama.
    SendMarch(Intent::DEFENSIVE_REINFORCE, ShieldBreakType::DEFEND);
}

void PlayerSiteSelectionOverlayPopulator::SendMarch(Intent intent, ShieldBreakType shieldBreak) {
    if (useDesignerData)
        return PresentMarchSelection(/*conflictType=*/{}, intent);
    // Comes before the question about the shield, so that players aren't asked to give it up when
    // they have no hero to send.
    if (!UIHeroService::ValidateSendableHeroesAvailable()) // Shows a toast if no hero has a room.
        return;
    // `PresentMarchSelection` reads `targetSite` when this runs, so a change of the site during
    // the question is taken into account. The conflict type is empty because only rivals have one.
    const auto chooseHero = [this, intent] { PresentMarchSelection(/*conflictType=*/{}, intent); };
    marchSettings->ConfirmIfShieldBreak({this, chooseHero}, shieldBreak);
}

void PlayerSiteSelectionOverlayPopulator::OnMySecurityClicked() {
    ViewManager::Instance().PresentView(securityViewPair);
}

void PlayerSiteSelectionOverlayPopulator::OnViewProfile() {
    if (!targetSite->HasOwner())
        return;
    // Works before the server has answered: the id alone is enough to open the profile.
    ViewManager::Instance().PresentView(profileMiniViewPair,
                                        siteOwner ? ProfileMiniPopulator::BuildArgs(siteOwner)
                                                  : ProfileMiniPopulator::BuildArgs(*targetSite->ownerUserId));
}

void PlayerSiteSelectionOverlayPopulator::OnMessageClicked() {
    if (targetSite->HasOwner())
        ViewManager::Instance().PresentView(privateChatViewLayerPair, {*targetSite->ownerUserId});
}

// The view hash is a field because `Toggle` needs it again at the next click. If the owner's
// record hasn't arrived, `OwnerOf` makes a substitute from the site, which the check for an owner
// makes possible.
void PlayerSiteSelectionOverlayPopulator::OnManage() {
    if (targetSite->HasOwner())
        ProfileManageMenuChildPopulator::Toggle(manageChildViewHash, *this, manageMenuChildView,
                                                *targetSite->ownerUserId,
                                                siteOwner ? siteOwner->user : OwnerOf(*targetSite));
}

void PlayerSiteSelectionOverlayPopulator::OnViewGroup() {
    // A preview has no site to take a group from, so the view opens without arguments.
    if (useDesignerData)
        return void(ViewManager::Instance().PresentView(groupViewLayerPair));
    if (!targetSite->ownerGroupId)
        return;
    ViewManager::Instance().PresentView(groupViewLayerPair, GroupInfoPopulator::BuildArgs(*targetSite->ownerGroupId));
    DismissView();
}

void PlayerSiteSelectionOverlayPopulator::OnViewHome() {
    // The server may not have sent the owner's record yet.
    if (!siteOwner)
        return;
    // Needs the full record. Unlike the profile and the manage menu, this has no substitute built
    // from the site, so earlier clicks do nothing.
    SceneTransitionController::Instance().TransitionToHomeSite(New<HomeSite>(siteOwner));
    DismissView();
}

void PlayerSiteSelectionOverlayPopulator::Describe(Fields<PlayerSiteSelectionOverlayPopulator>& fields) {
    using Self = PlayerSiteSelectionOverlayPopulator;
    // Inheriting the base's fields keeps its march selection and research list views, which
    // `PresentMarchSelection` and `ShowRallyLockedAlert` open.
    fields.Inherit<SiteSelectionOverlayPopulator>()
        .Add("cityPreview", &Self::userCityPreviewLayerPair)
        .Add("privateChat", &Self::privateChatViewLayerPair)
        .Add("group", &Self::groupViewLayerPair)
        .Add("profile", &Self::profileMiniViewPair)
        .Add("security", &Self::securityViewPair)
        .Add("marchSettings", &Self::marchSettings)
        .Add("manageMenu", &Self::manageMenuChildView)
        .Add("minTargetLevelNotMetMessageFormat", &Self::minTargetLevelNotMetMessageFormat);
}

// An object at namespace scope is constructed without a call from elsewhere, and its lambda adds
// the class to the type registry.
const Registration playerSiteSelectionOverlayPopulator([](TypeRegistry& types) {
    types.Add<PlayerSiteSelectionOverlayPopulator>();
});

} // namespace Pellory
