#include "engine/data/type_registry.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_service.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/groups_packet.h"
#include "game/groups/ui/create_edit_group_populator.h"
#include "game/groups/ui/group_choice_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "net/remote_client_utility.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

/// Lists recommended groups that the player can join. The player can also create a group, search for groups, and open
/// the list of their invitations.
class GroupListPopulator final : public GroupChoicePopulator {
public:
    static void Describe(Fields<GroupListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void FetchGroups();
    void Refill();

    ViewLayerPair createGroupView;
    ViewLayerPair groupInboxView;
    ViewLayerPair groupSearchView;

    AwaitedList listStatus{*this, widgetData};
    /// Null until the client has received the recommended groups.
    Ref<GroupsPacket> recommendedGroups;
};

} // namespace

void GroupListPopulator::Describe(Fields<GroupListPopulator>& fields) {
    using Self = GroupListPopulator;
    fields.Inherit<GroupChoicePopulator>()
        .Add("createGroupView", &Self::createGroupView)
        .Add("groupInboxView", &Self::groupInboxView)
        .Add("groupSearchView", &Self::groupSearchView);
}

void GroupListPopulator::RuntimeInitialize() {
    GroupChoicePopulator::RuntimeInitialize();
    AddCallback("on_create", [this] {
        ViewManager::Instance().PresentView(createGroupView, CreateEditGroupPopulator::BuildCreateArgs());
    });
    AddCallback("on_view_invitations", [this] { ViewManager::Instance().PresentView(groupInboxView); });
    AddCallback("on_group_search", [this] { ViewManager::Instance().PresentView(groupSearchView); });
}

void GroupListPopulator::StartRuntimePopulating() {
    widgetData["can_search"] = false;
    CallNowAndOnChange(&GroupListPopulator::Refill, GroupStore::Instance().groupInfo,
                       GroupStore::Instance().groupInviteCount);
    FetchGroups();
}

void GroupListPopulator::FetchGroups() {
    const auto onGroups = [this](const Ref<GroupsPacket>& packet) {
        recommendedGroups = packet;
        Refill();
    };
    const auto call = listStatus.TrackCall(/*repeatAfterFailure=*/{this, &GroupListPopulator::FetchGroups});
    GroupAPI::GetRecommendedGroups(GroupService::DEFAULT_LANGUAGE, {this, call.OnSuccess(onGroups)},
                                   {this, call.OnFailure(&RemoteClientUtility::LogFailure)}, /*retry=*/true);
}

void GroupListPopulator::Refill() {
    const GroupStore& store = GroupStore::Instance();
    // For a player without a group, this counts all open invitations, and not only the unread ones. Members of a group
    // don't see the number.
    widgetData["unread_group_invite_count"] = store.groupInviteCount.Val();
    widgetData["is_inbox_unread"] = store.groupInviteCount.Val() > 0;
    widgetData["can_create"] = !store.activeGroupId.Val();
    if (!recommendedGroups)
        return;

    const CellList cells;
    for (const Ref<Group>& group : recommendedGroups->groups) {
        const DictionaryRef cell = AddGroup(cells, group);
        // Adds the group's rank and score.
        GroupWidgetDataFactory::PopulateGroupLeaderboard(
            cell, recommendedGroups->groupPowerLeaderboardMap.Get(group->id), *settings);
    }
    widgetData["groups"] = cells;
    listStatus.SetIsEmpty(cells.IsEmpty());
}

const Registration groupListPopulator([](TypeRegistry& types) { types.Add<GroupListPopulator>(); });

} // namespace Pellory
