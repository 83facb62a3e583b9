#include "engine/data/type_registry.h"
#include "foundation/localization/localization_service.h"
#include "game/common/ui/awaited_list.h"
#include "game/common/ui/cell_list.h"
#include "game/groups/model/group_api.h"
#include "game/groups/model/group_store.h"
#include "game/groups/records/group.h"
#include "game/groups/records/groups_packet.h"
#include "game/groups/ui/group_choice_populator.h"
#include "runtime/culture.h"
#include "runtime/sort.h"

namespace Pellory {
namespace {

/// Lets the player search for groups by name.
class GroupSearchPopulator final : public GroupChoicePopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnUsernameEndEdit(const std::string& groupName);
    void OnUsernameClear();

    AwaitedList listStatus{*this, widgetData};
    std::vector<Ref<Group>> matchingGroups;
    std::string searchQuery;
};

} // namespace

void GroupSearchPopulator::RuntimeInitialize() {
    GroupChoicePopulator::RuntimeInitialize();
    AddCallback("on_name_submit", &GroupSearchPopulator::OnUsernameEndEdit);
    AddCallback("on_username_clear", &GroupSearchPopulator::OnUsernameClear);
    // Makes the home button close all dialogs.
    widgetData["bt_close_params"] = ListRef{"close_all_dialogs"};
}

void GroupSearchPopulator::StartRuntimePopulating() {
    CallNowAndOnChange(&GroupSearchPopulator::Refill, GroupStore::Instance().groupInfo);
}

void GroupSearchPopulator::Refill() {
    const CellList cells;
    for (const Ref<Group>& group : matchingGroups)
        AddGroup(cells, group);
    widgetData["search_list"] = cells;
    widgetData["has_no_result"] = cells.IsEmpty();
    widgetData["current_name"] = searchQuery;
    listStatus.SetIsEmpty(cells.IsEmpty());
}

/// Runs when the player submits the name of a group, or repeats a search that has failed.
void GroupSearchPopulator::OnUsernameEndEdit(const std::string& groupName) {
    searchQuery = groupName;
    // An empty name starts no search. The previous results stay, and the input field is already empty.
    if (groupName.empty())
        return;
    const auto onFound = [this](const Ref<GroupsPacket>& packet) {
        matchingGroups = packet->groups;
        Sort(matchingGroups, [](const Ref<Group>& a, const Ref<Group>& b) {
            return LocalizationService::CurrentCultureInfo().Compare(a->name, b->name);
        });
        Refill();
    };
    const auto call =
        listStatus.TrackSearch(/*repeatAfterFailure=*/{this, [this, groupName] { OnUsernameEndEdit(groupName); }});
    GroupAPI::SearchGroups(groupName, {this, call.OnSuccess(onFound)}, {this, call.OnFailure()}, /*retry=*/true);
    // Shows the name that is being searched for. The previous results stay until the new ones arrive.
    Refill();
}

void GroupSearchPopulator::OnUsernameClear() {
    searchQuery.clear();
    matchingGroups.clear();
    listStatus.Reset();
    Refill();
}

const Registration groupSearchPopulator([](TypeRegistry& types) { types.Add<GroupSearchPopulator>(); });

} // namespace Pellory
