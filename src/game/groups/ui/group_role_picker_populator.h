#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class GroupDisplaySetting;
struct GroupRole;
struct PelloryGroupMember;

/// Lets the player give another role to a member of their group, make them the group's owner, or remove them from the
/// group.
class GroupRolePickerPopulator final : public ViewWidgetPopulator {
public:
    static ListRef BuildArgs(const Ref<PelloryGroupMember>& member) { return {member}; }

    static void Describe(Fields<GroupRolePickerPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMemberInfoUpdate();
    void Refill();
    bool CanChangeToRole(const GroupRole& role) const;

    void OnChangeRole(const Ref<GroupRole>& role);
    void SetRole(const Ref<GroupRole>& role);
    void MakeOwner(const Ref<GroupRole>& role);
    void OnViewRole(const Ref<GroupRole>& role);

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair roleInfoView;

    Ref<PelloryGroupMember> groupMember;
    std::vector<Ref<PelloryGroupMember>> members;
    /// How many members have each role. The keys are the values of `GroupRole::role`.
    Dictionary<int, int> roleMemberCounts;
};

} // namespace Pellory
