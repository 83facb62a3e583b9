/*
 * Fills a dialog with one tab for each entry of `leaderboardSettings`, ranking either players or
 * groups. Initialization builds a state and the widget data of every tab. Selecting a tab then
 * requests its list if that is still missing, and the answer is turned into cells that go into the
 * tab's own `tabContents`. The tab index ties this together: the same number picks the setting,
 * the state and the target of a response. Clicks arrive through callbacks registered by name and
 * open a profile or the info of a group.
 */
#include "game/events/ui/leaderboard/leaderboard_dialog_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/common/ui/widgets/avatar_widget_populator.h"
#include "game/common/ui/widgets/tab_widget_data_helper.h"
#include "game/core/stores/user_store.h"
#include "game/events/model/leaderboard/leaderboard_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/profile/ui/profile_mini_populator.h"
#include "net/remote_client_utility.h"
#include "runtime/fields.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

namespace Pellory {

Value LeaderboardSetting::GetLeaderboardIcon() const {
    if (!overrideLeaderboardIcon.empty())
        return overrideLeaderboardIcon;
    // `counterUnitId` only counts for a ranking by item. Without this check, its default of 0
    // would be looked up as an item id.
    if (!isCounterUnitLeaderboard)
        return {};
    const auto detail = RewardService::GetRewardTypeDetailFactory(RewardType::ITEM).GetDetail(counterUnitId);
    // An id without a detail gives a null icon, which the cells take as they are.
    return detail ? Value(detail->assetName) : Value();
}

void LeaderboardSetting::Describe(Fields<LeaderboardSetting>& fields) {
    fields.Add("tabName", &LeaderboardSetting::tabName)
        .Add("leaderboardType", &LeaderboardSetting::leaderboardType)
        .Add("isCounterUnitLeaderboard", &LeaderboardSetting::isCounterUnitLeaderboard)
        .Add("counterUnitId", &LeaderboardSetting::counterUnitId)
        .Add("overrideLeaderboardIcon", &LeaderboardSetting::overrideLeaderboardIcon)
        .Add("infoView", &LeaderboardSetting::infoView);
}

void LeaderboardDialogPopulator::Describe(Fields<LeaderboardDialogPopulator>& fields) {
    using Self = LeaderboardDialogPopulator;
    // The keys are independent of the member names: "leaderboards" stands for
    // `leaderboardSettings`. Renaming a member is harmless, but a changed key no longer matches
    // data written with the old one.
    fields.Inherit<TabMetricsViewPopulator>()
        .Add("noDataString", &Self::noDataString)
        .Add("unrankedText", &Self::unrankedText)
        .Add("leaderboards", &Self::leaderboardSettings)
        .Add("profileMiniView", &Self::profileMiniView)
        .Add("groupInfoView", &Self::groupInfoView);
}

// Builds the tabs from `leaderboardSettings`, which must be filled by then. Settings added later
// would have neither a tab nor a state.
void LeaderboardDialogPopulator::RuntimeInitialize() {
    using Self = LeaderboardDialogPopulator;
    TabMetricsViewPopulator::RuntimeInitialize();
    AddCallback("on_leaderboard_tab_selected", &Self::LoadLeaderboardOnTabSelection);
    // The parameters of this callback mirror the two elements that the cells store in
    // `leaderboard_cell_params`, so both must change together.
    AddCallback("on_leaderboard_cell", &Self::OnLeaderboardCellClicked);
    AddCallback("on_avatar_clicked", &Self::OnViewProfileClicked);

    const ListRef tabList;
    for (size_t tab = 0; tab < leaderboardSettings.size(); ++tab) {
        const LeaderboardSetting& setting = leaderboardSettings[tab];
        // Growing a deque at its end leaves references to its elements valid, so `state` and the
        // `tabContents` that its `listStatus` was built with stay in place while further tabs are
        // added.
        const LeaderboardState& state = leaderboardStates.emplace_back(*this);
        const bool ranksGroups = setting.leaderboardType == LeaderboardType::Group;
        // `contents` is the dictionary that the response handlers fill later. Until then it says
        // that nothing is loaded and that the floater is hidden.
        const TabOptions options{.pageAddress = ranksGroups
                                                    ? "UI/Layouts/Leaderboard/Cells/TabPageWidget_LeaderboardGroup"
                                                    : "UI/Layouts/Leaderboard/Cells/TabPageWidget_LeaderboardUser",
                                 .tabAddress = "UI/Layouts/Shared/Cells/TabWidgetPink",
                                 .contents = state.tabContents};
        tabList.Add(TabWidgetDataHelper(setting.tabName, options).GetWidgetData());
    }
    widgetData["tabs"] = tabList;
    UpdateTabData(tabList); // For the metrics.
}

// Without arguments, `starting_tab` isn't set here. With the arguments from
// `BuildArgs(LeaderboardType::Group)`, it becomes 1, the second tab.
void LeaderboardDialogPopulator::RuntimeSetup(const ListRef& args) {
    if (args.Count() > 0)
        widgetData["starting_tab"] = args[0].As<int>();
}

void LeaderboardDialogPopulator::LoadLeaderboardOnTabSelection(int tab) {
    OnTabChanged(tab); // For the metrics.
    // `at` throws if the tab is out of range, so the unchecked access to `leaderboardStates` below
    // is only reached with a valid index, as both containers have one element per tab.
    const auto& infoView = leaderboardSettings.at(tab).infoView;
    // This is written on every selection, even as null. Otherwise a tab without an info view would
    // keep the one of the tab selected before.
    widgetData["info_params"] = infoView ? Value(ViewLayerPairExtension::ToViewParams(*infoView)) : Value();
    if (leaderboardStates[tab].listStatus.IsMissing())
        RequestLeaderboard(tab);
    SetDirty();
}

// Sends the call that suits the tab's setting. The callbacks capture the tab index, so an answer
// reaches its own tab even if the player has selected another one meanwhile.
void LeaderboardDialogPopulator::RequestLeaderboard(int tab) {
    const LeaderboardSetting& setting = leaderboardSettings[tab];
    const bool ranksGroups = setting.leaderboardType == LeaderboardType::Group;
    const auto onSuccess = [this, tab, ranksGroups](const Ref<LeaderboardPacket>& packet) {
        if (ranksGroups)
            OnGroupLeaderboardSuccess(*packet, tab);
        else
            OnUserLeaderboardSuccess(*packet, tab);
        // The handler must have run by now, because the emptiness is read from the
        // `leaderboard_contents` that it has just written. Only the leaders count: a list without
        // them is empty even if the floater is visible.
        LeaderboardState& state = leaderboardStates[tab];
        state.tabContents["is_loaded"] = true;
        state.listStatus.SetIsEmpty(state.tabContents.At("leaderboard_contents").AsList().IsEmpty());
    };
    // Repeating goes through the whole method again, so the new attempt is tracked by the same
    // `listStatus`.
    const auto call = leaderboardStates[tab].listStatus.TrackCall(
        /*repeatAfterFailure=*/{this, [this, tab] { RequestLeaderboard(tab); }});
    // `OnSuccess` and `OnFailure` return callbacks that also update the status of the list.
    const LeaderboardAPI::Success success{this, call.OnSuccess(onSuccess)};
    const auto failure =
        RemoteClientUtility::GetDefaultFailureCallback(RemoteFailureCallback<>{this, call.OnFailure()});
    // The group type is tested first, so `isCounterUnitLeaderboard` has no effect on which call a
    // group tab makes.
    if (ranksGroups)
        LeaderboardAPI::GetGroupStatusLeaderboard(/*global=*/false, success, failure, /*retry=*/true);
    else if (setting.isCounterUnitLeaderboard)
        LeaderboardAPI::GetUserCounterUnitLeaderboard(setting.counterUnitId, success, failure, /*retry=*/true);
    else
        LeaderboardAPI::GetUserStatusLeaderboard(/*global=*/false, success, failure, /*retry=*/true);
}

// Writes only to the dictionary behind `tabContents`, which is why the method can be const.
void LeaderboardDialogPopulator::OnUserLeaderboardSuccess(const LeaderboardPacket& packet, int tab) const {
    const Value icon = leaderboardSettings[tab].GetLeaderboardIcon();
    const auto buildCell = [&](const Ref<LeaderboardUser>& entry) {
        return PopulateLeaderboardUser(LeaderboardUserExtension::ToUser(*entry), entry->groupName, entry.Get(), icon);
    };
    // The leaderboard of an item is sent in the same members as that of the status.
    const CellList leaders;
    for (const Ref<LeaderboardUser>& entry : packet.userStatusLeaderboardLeaders)
        leaders.Add(buildCell(entry));
    const DictionaryRef& contents = leaderboardStates[tab].tabContents;
    contents["leaderboard_contents"] = leaders;
    const Ref<LeaderboardUser> ownEntry = packet.userStatusLeaderboardUserInfo;
    const Ref<Group> group = GroupStore::Instance().group.Val();
    // If the response has no entry for the player, the cell is built from the local stores
    // instead. It then shows `noDataString` as rank and score, and an empty group name if the
    // player has no group.
    contents["leaderboard_user_info"] =
        ownEntry ? buildCell(ownEntry)
                 : PopulateLeaderboardUser(UserStore::Instance().GetGameUser(), group ? group->name : "",
                                           /*entry=*/nullptr, icon);
    // The floater is the player's own entry, below the list.
    contents["is_floater_visible"] = true;
}

void LeaderboardDialogPopulator::OnGroupLeaderboardSuccess(const LeaderboardPacket& packet, int tab) const {
    const Value icon = leaderboardSettings[tab].GetLeaderboardIcon();
    const auto buildCell = [&](const Ref<LeaderboardGroupDataItem>& entry) {
        return PopulateLeaderboardGroup(entry->groupId, entry->groupName, entry->groupTag, entry.Get(), icon);
    };
    const CellList leaders;
    for (const Ref<LeaderboardGroupDataItem>& entry : packet.groupStatusLeaderboardLeaders)
        leaders.Add(buildCell(entry));
    const DictionaryRef& contents = leaderboardStates[tab].tabContents;
    contents["leaderboard_contents"] = leaders;
    const Ref<UserGroupInfo> membership = GroupStore::Instance().groupInfo.Val();
    // Both the id and the membership are needed: the fallback below reads the name and tag from
    // `membership`, which would be null otherwise.
    const bool isInGroup = GroupStore::Instance().activeGroupId.Val() && membership;
    // There are three cases: a ranked group shows its entry, a group without an entry shows its
    // name with `noDataString`, and without a group `leaderboard_user_info` stays unset, which the
    // hidden floater allows for.
    if (const Ref<LeaderboardGroupDataItem> ownEntry = packet.groupStatusLeaderboardUserInfo; isInGroup && ownEntry)
        contents["leaderboard_user_info"] = buildCell(ownEntry);
    else if (isInGroup)
        contents["leaderboard_user_info"] = PopulateLeaderboardGroup(membership->groupId, membership->groupName,
                                                                     membership->groupTag, /*entry=*/nullptr, icon);
    // The floater is the entry of the player's own crew, below the list. Players without a crew don't see it.
    contents["is_floater_visible"] = isInGroup;
}

DictionaryRef LeaderboardDialogPopulator::PopulateLeaderboardUser(const Ref<User>& user, const std::string& groupName,
                                                                  const LeaderboardDataItem* entry,
                                                                  const Value& icon) const {
    const DictionaryRef cell = BuildRankedCell(entry, icon);
    cell["data_identifier"] = user->userId;
    // A click hands these values to `OnLeaderboardCellClicked` in this order. The whole `User` is
    // passed, since the profile view is opened with it and not with an id.
    cell["leaderboard_cell_params"] = ListRef{LeaderboardType::User, user};
    cell["name_text"] = user->username;
    cell["group_text"] = groupName;
    cell["group_tag_text"] = user->groupTag;
    cell["has_group_tag"] = !user->groupTag.empty();
    cell["avatar"] = AvatarWidgetPopulator::PopulateWidgetData(user->avatarId, user);
    // This is true for the floater and also for the player's own row among the leaders.
    cell["is_you"] = user->userId == UserStore::Instance().UserId();
    return cell;
}

DictionaryRef LeaderboardDialogPopulator::PopulateLeaderboardGroup(std::optional<int> groupId, const std::string& name,
                                                                   const std::string& tag,
                                                                   const LeaderboardDataItem* entry,
                                                                   const Value& icon) const {
    const DictionaryRef cell = BuildRankedCell(entry, icon);
    // A group without an id gets no `data_identifier`, and clicking its cell does nothing, because
    // `OnLeaderboardCellClicked` needs an int.
    if (groupId)
        cell["data_identifier"] = *groupId;
    cell["leaderboard_cell_params"] = ListRef{LeaderboardType::Group, groupId};
    cell["name_text"] = name;
    cell["group_tag_text"] = tag;
    cell["has_group_tag"] = true;
    cell["is_you"] = groupId == GroupStore::Instance().activeGroupId.Val();
    return cell;
}

// Creates the part that cells of players and groups share; the callers add the rest to the
// returned dictionary.
DictionaryRef LeaderboardDialogPopulator::BuildRankedCell(const LeaderboardDataItem* entry, const Value& icon) const {
    const DictionaryRef cell{{"rank_text", noDataString}, {"score_text", noDataString}, {"trophy_image_address", icon}};
    if (entry) {
        // Having no entry differs from having no rank: with the default texts, a null `entry`
        // leaves "—", an entry without a rank shows "N/A", and rank 12 shows "12". Ranks are never
        // shortened, while scores may be from a billion on.
        cell["rank_text"] =
            entry->rank ? LocalizationUtility::FormatDecimal(*entry->rank, /*shortenFromThisNumber=*/NameOfNumber::NONE)
                        : std::string(unrankedText);
        cell["score_text"] =
            LocalizationUtility::FormatDecimal(entry->score, /*shortenFromThisNumber=*/NameOfNumber::B_BILLION);
    }
    return cell;
}

void LeaderboardDialogPopulator::OnLeaderboardCellClicked(LeaderboardType type, const Value& clickedUserOrGroupId) {
    // The cell of a player passes the `User`, and the cell of a group only its id.
    if (type == LeaderboardType::User)
        return OnViewProfileClicked(/*avatarId=*/{}, clickedUserOrGroupId);
    const auto groupId = clickedUserOrGroupId.TryAs<int>();
    if (!groupId)
        return;
    // The store may also have the data of a crew that the player has asked to join.
    const bool isOwn = GroupService::IsMyGroup(*groupId, /*includePending=*/true);
    // The stored group is passed along only for the player's own or pending crew. For others, the
    // view gets just the id.
    ViewPresentorUtility::DismissAndPresent(
        groupInfoView, isOwn ? GroupInfoPopulator::BuildArgs(*groupId, GroupStore::Instance().group.Val())
                             : GroupInfoPopulator::BuildArgs(*groupId));
}

// Serves both avatar clicks and clicks on a player's cell. A value that isn't a `User` is ignored.
void LeaderboardDialogPopulator::OnViewProfileClicked(const Value& /*avatarId*/, const Value& clickedUser) {
    if (const auto user = clickedUser.TryAs<Ref<User>>())
        ViewManager::Instance().PresentView(profileMiniView, ProfileMiniPopulator::BuildArgs(*user));
}

// This object hands over the function that adds the dialog to a `TypeRegistry`, so no other code
// here has to name the class.
const Registration leaderboardDialogPopulator([](TypeRegistry& types) { types.Add<LeaderboardDialogPopulator>(); });

} // namespace Pellory
