/*
 * Declares a view that keeps the searched name next to the groups found for it, so that `Refill`
 * has both at hand whenever it runs.
 */
#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/groups/ui/group_choice_populator.h"

namespace Pellory {

/// Finds groups by name.
class GroupSearchPopulator final : public GroupChoicePopulator {
protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnUsernameEndEdit(const std::string& name);
    void OnUsernameClear();

    AwaitedList list{*this, widgetData};
    std::vector<Ref<Group>> matchingGroups;
    std::string searchQuery;
};

} // namespace Pellory
