/*
 * Holds what the views that list groups have in common. `AddGroup` builds a cell and stores the
 * group in its parameter lists, and the callbacks for viewing and joining take such a group as
 * their argument.
 */
#include "game/groups/ui/group_choice_populator.h"

#include "game/common/ui/cell_list.h"
#include "game/core/records/player_text.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/ui/group_display_setting.h"
#include "game/groups/ui/group_info_populator.h"
#include "game/groups/ui/group_widget_data_factory.h"
#include "game/groups/ui/ui_group_service.h"
#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void GroupChoicePopulator::Describe(Fields<GroupChoicePopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("settings", &GroupChoicePopulator::settings)
        .Add("groupInfoView", &GroupChoicePopulator::groupInfoView);
}

// A derived class that overrides this must also call it, or the two callbacks are missing.
void GroupChoicePopulator::RuntimeInitialize() {
    AddCallback("on_view", [this](const Ref<Group>& group) {
        ViewManager::Instance().PresentView(groupInfoView, GroupInfoPopulator::BuildArgs(group->id, group));
    });
    AddCallback("on_request_join", &GroupChoicePopulator::OnRequestJoin);
}

DictionaryRef GroupChoicePopulator::AddGroup(const CellList& cells, const Ref<Group>& group) {
    const DictionaryRef cell = cells.Add(
        {{"data_identifier", group->id}, {"view_params", ListRef{group}}, {"request_join_params", ListRef{group}}});
    GroupWidgetDataFactory::PopulateGroup(cell, group);
    // Written after `PopulateGroup`, so that the version on one line is the one that stays.
    cell["description_text"] = PlayerText::OnOneLine(group->description);
    return cell;
}

void GroupChoicePopulator::OnRequestJoin(const Ref<Group>& group) {
    // Opens the group only if the player is now a member of it. Only the id is passed on, because
    // the group in the list dates from before the player joined.
    const auto showIfMember = [this, id = group->id] {
        if (GroupStore::Instance().activeGroupId.Val() == id)
            ViewManager::Instance().PresentView(groupInfoView, GroupInfoPopulator::BuildArgs(id));
    };
    UIGroupService::RequestJoin(group, settings, {this, showIfMember});
}

} // namespace Pellory
