#include "game/groups/ui/group_search_populator.h"

#include "foundation/localization/localization_service.h"
#include "game/boot/pellory_application.h"
#include "game/common/ui/cell_list.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/groups_packet.h"
#include "game/groups/ui/group_display_setting.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "game/groups/ui/ui_group_service.h"
#include "runtime/culture.h"
#include "runtime/fields.h"
#include "runtime/sort.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

using Self = GroupSearchPopulator;

} // namespace

void Self::Describe(Fields<Self>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("groupInfoView", &Self::groupInfoView).Add("settings", &Self::settings);
}

void Self::RuntimeInitialize() {
    AddCallback("on_name_submit", &Self::OnUsernameEndEdit);
    AddCallback("on_username_clear", &Self::OnUsernameClear);
    AddCallback("on_view", &Self::OnViewClicked);
    AddCallback("on_request_join", &Self::OnRequestJoinClicked);
    widgetData["bt_close_params"] = ValueList{"close_all_dialogs"};
}

void Self::StartRuntimePopulating() {
    KeepFilled(&Self::Refill, GroupStore::Instance().groupInfo);
}

void Self::Refill() {
    const CellList cells;
    for (const Ref<Group>& group : matchingGroups) {
        const ValueDictionary cell = cells.Add({{"data_identifier", group->id},
                                                {"view_params", ValueList{group}},
                                                {"request_join_params", ValueList{group}}});
        GroupWidgetDataFactory::PopulateGroup(cell, group);
    }
    widgetData["search_list"] = cells;
    widgetData["has_no_result"] = cells.IsEmpty();
    widgetData["current_name"] = searchQuery;
}

void Self::OnUsernameEndEdit(const std::string& name) {
    searchQuery = name;
    if (name.empty())
        return;
    const auto onFound = [this](const Ref<GroupsPacket>& packet) {
        matchingGroups = packet->groups;
        std::erase(matchingGroups, nullptr);
        Sort(matchingGroups, [](const Ref<Group>& a, const Ref<Group>& b) {
            return LocalizationService::CurrentCultureInfo().Compare(a->name, b->name);
        });
        Refill();
        SetDirty();
    };
    GroupAPI::SearchGroups(name, {this, onFound}, PelloryApplication::GetPlayerFacingFailureCallback(),
                           /*retry=*/true);
}

void Self::OnUsernameClear() {
    searchQuery.clear();
    matchingGroups.clear();
    Refill();
    SetDirty();
}

void Self::OnViewClicked(const Ref<Group>& group) {
    ViewManager::Instance().PresentView(groupInfoView, GroupInfoPopulator::BuildArgs(group->id, group));
}

void Self::OnRequestJoinClicked(const Ref<Group>& group) {
    const auto showIfMember = [this, id = group->id] {
        if (GroupStore::Instance().activeGroupId.Val() == id)
            ViewManager::Instance().PresentView(groupInfoView, GroupInfoPopulator::BuildArgs(id));
    };
    UIGroupService::RequestJoin(group, settings, {this, showIfMember});
}

} // namespace Pellory
