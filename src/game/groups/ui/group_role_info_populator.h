#pragma once

#include "game/common/ui/view_widget_populator.h"

namespace Pellory {

struct Group;
struct GroupRole;
struct PelloryGroupMember;

/// Shows a role in a group: how many members have it, and what they may do.
class GroupRoleInfoPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<Group>& group, const Ref<GroupRole>& role,
                             const std::vector<Ref<PelloryGroupMember>>& members) {
        return {group, role, members};
    }

protected:
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void LoadMembers();
    void Refill();

    Ref<Group> group;
    Ref<GroupRole> groupRole;
    std::vector<Ref<PelloryGroupMember>> groupMembers;
};

} // namespace Pellory
