#include "game/groups/ui/group_info_populator.h"

#include "engine/data/type_registry.h"
#include "game/common/player_facing_errors.h"
#include "game/common/ui/cell_list.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/stores/config_store.h"
#include "game/events/model/clanchests/clan_reward_api.h"
#include "game/events/model/clanchests/clan_reward_store.h"
#include "game/events/model/leaderboard/leaderboard_service.h"
#include "game/events/ui/leaderboard/leaderboard_dialog_populator.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/pellory_group_member.h"
#include "game/groups/ui/group_display_setting.h"
#include "game/groups/ui/group_member_list_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "game/groups/ui/ui_group_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

Ref<LeaderboardGroupDataItem> FindLeaderboardEntry(const LeaderboardPacket& packet, int groupId) {
    // The leaderboard has a separate entry for the player's own group. Other groups have an entry only if they are
    // among the best.
    if (packet.groupStatusLeaderboardUserInfo && GroupService::IsMyGroup(groupId, /*includePending=*/true))
        return packet.groupStatusLeaderboardUserInfo;
    const auto& leaders = packet.groupStatusLeaderboardLeaders;
    const auto found = std::ranges::find_if(
        leaders, [groupId](const Ref<LeaderboardGroupDataItem>& entry) { return entry && entry->groupId == groupId; });
    return found == leaders.end() ? nullptr : *found;
}

} // namespace

void GroupInfoPopulator::Describe(Fields<GroupInfoPopulator>& fields) {
    using Self = GroupInfoPopulator;
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &Self::settings)
        .Add("membersView", &Self::membersView)
        .Add("chestsView", &Self::chestsView)
        .Add("helpView", &Self::helpView)
        .Add("groupInboxView", &Self::groupInboxView)
        .Add("leaderboardView", &Self::leaderboardView)
        .Add("menu", &Self::menuChildView);
}

void GroupInfoPopulator::RuntimeInitialize() {
    AddCallback("on_view_members", &GroupInfoPopulator::OnViewMembers);
    AddCallback("on_view_chests", [this] { ViewManager::Instance().PresentView(chestsView); });
    AddCallback("on_view_help", [this] { ViewManager::Instance().PresentView(helpView); });
    // If the leaderboard is already open beneath this view with the same argument, closes it first.
    AddCallback("on_view_leaderboard", [this] {
        ViewPresentorUtility::DismissAndPresent(leaderboardView,
                                                LeaderboardDialogPopulator::BuildArgs(LeaderboardType::Group));
    });
    AddCallback("on_view_crew_inbox", [this] { ViewManager::Instance().PresentView(groupInboxView); });
    AddCallback("on_request_join", &GroupInfoPopulator::OnRequestJoin);
}

void GroupInfoPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, groupId, group);
}

void GroupInfoPopulator::StartRuntimePopulating() {
    widgetData["view_menu_params"] = ListRef{menuChildView, /*x=*/0, /*y=*/0, groupId};
    // Shows placeholders until the rank and score are loaded. Skips this if the view was only hidden, because it then
    // still has its texts.
    if (!groupData.Contains("leaderboard_score_text"))
        GroupWidgetDataFactory::PopulateGroupLeaderboard(groupData, /*entry=*/nullptr, *settings);
    GroupStore& store = GroupStore::Instance();
    CallNowAndOnChange(&GroupInfoPopulator::Refill, store.groupInfo, store.group, store.groupMemberInfo,
                       ClanRewardStore::Instance().rewardStats);

    LoadGroup();
    if (!GroupService::IsMyGroup(groupId))
        LoadChestStats();
    // Loads the group's rank and score again when the player joins or leaves a group. The score is the sum of the
    // members' scores, so it changes then.
    CallNowAndOnChange(&GroupInfoPopulator::LoadRankAndScore, store.activeGroupId);
}

bool GroupInfoPopulator::IsOwnOrPendingGroup() const {
    return GroupService::IsMyGroup(groupId, /*includePending=*/true);
}

void GroupInfoPopulator::LoadGroup() {
    const auto loadAgainAfterFailure = RetryLater({this, &GroupInfoPopulator::LoadGroup});
    if (IsOwnOrPendingGroup())
        return GroupAPI::GetUserGroupStatus(/*success=*/{}, loadAgainAfterFailure, /*retry=*/true);
    const auto storeAnswer = [this](auto& field, const auto& answer) {
        // Ignores the answer if this has become the player's own group meanwhile, because `GroupStore` then has newer
        // data.
        if (!IsOwnOrPendingGroup())
            field = answer;
        Refill();
        SetDirty();
    };
    // Without the group, there is nothing to show, so a failure closes the view.
    if (!group) {
        const auto closeView = [view = GetViewController()->viewHash](const Value&, const std::string&) {
            ViewManager::Instance().DismissView(view);
        };
        const auto onGroup = [this, storeAnswer](const Ref<Group>& answer) { storeAnswer(group, answer); };
        GroupAPI::GetGroup(groupId, {this, onGroup}, GetPlayerFacingFailureCallback(closeView), /*retry=*/true);
    }
    const auto onMembers = [this, storeAnswer](const Ref<GroupMembersPacket>& packet) {
        storeAnswer(members, packet->groupMembers);
    };
    GroupAPI::GetMembers(groupId, {this, onMembers}, loadAgainAfterFailure, /*retry=*/true);
}

void GroupInfoPopulator::LoadChestStats() {
    const auto onStats = [this](const Ref<ClanChestRewardStats>& stats) {
        chestStats = stats;
        Refill();
        SetDirty();
    };
    // If the call fails in spite of its own retries, `RetryLater` repeats it later, unless the group doesn't exist.
    ClanRewardAPI::GetClanChestRewardStatsForGroup(
        groupId, {this, onStats}, /*failure=*/RetryLater({this, &GroupInfoPopulator::LoadChestStats}), /*retry=*/true);
}

void GroupInfoPopulator::LoadRankAndScore() {
    LeaderboardService::GetCachedGroupStatusLeaderboard(
        /*global=*/false, {this, &GroupInfoPopulator::OnGroupStatusLeaderboardUpdate},
        /*failure=*/RetryLater({this, &GroupInfoPopulator::LoadRankAndScore}), /*ignoreCache=*/false, /*retry=*/true);
}

void GroupInfoPopulator::Refill() {
    const GroupStore& store = GroupStore::Instance();
    if (IsOwnOrPendingGroup()) {
        if (store.group.Val())
            group = store.group.Val();
        if (store.groupMemberInfo.Val())
            members = store.groupMemberInfo.Val()->members;
    }
    // While the player's request to join is pending, the store doesn't have the chest statistics of this group yet.
    const bool isMember = GroupService::IsMyGroup(groupId);
    if (isMember)
        chestStats = ClanRewardStore::Instance().rewardStats.Val();
    if (group) {
        GroupWidgetDataFactory::PopulateGroup(groupData, group);
        groupData["has_description"] = !group->description.empty();
        groupData["is_join_auto_accepting"] = group->autoAcceptJoin && !isMember;
    }
    groupData["is_loaded"] = group != nullptr;
    groupData["owner_username_text"] = OwnerName();
    groupData["gift_level_number"] = chestStats ? chestStats->level : 0;

    // The cells and the view itself all receive `groupData`.
    const CellList cells;
    for (const char* cell : {"top", "summary", "description"})
        cells.Add(cell, groupData.Clone());
    for (const auto& [key, value] : groupData)
        widgetData[key] = value;
    widgetData["info_list"] = cells;
    widgetData["can_view_group_inbox"] = ConfigStore::Config().groupInviteEnabled && isMember;
}

std::string GroupInfoPopulator::OwnerName() const {
    const int ownerRole = GroupService::GetOwnerRole();
    for (const Ref<PelloryGroupMember>& member : members) {
        if (member->role == ownerRole)
            return member->username;
    }
    return settings->noDataString;
}

void GroupInfoPopulator::OnGroupStatusLeaderboardUpdate(const Ref<LeaderboardPacket>& packet) {
    GroupWidgetDataFactory::PopulateGroupLeaderboard(
        groupData, packet ? FindLeaderboardEntry(*packet, groupId) : nullptr, *settings);
    Refill();
    SetDirty();
}

void GroupInfoPopulator::OnViewMembers() {
    if (group)
        ViewManager::Instance().PresentView(membersView, GroupMemberListPopulator::BuildArgs(group, members));
}

void GroupInfoPopulator::OnRequestJoin() {
    if (group)
        UIGroupService::RequestJoin(group, settings);
}

const Registration groupInfoPopulator([](TypeRegistry& types) { types.Add<GroupInfoPopulator>(); });

} // namespace Pellory
