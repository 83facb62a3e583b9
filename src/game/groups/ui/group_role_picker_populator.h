#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class GroupDisplaySetting;
struct GroupRole;
struct PelloryGroupMember;

/// Moves a member of the player's own group to another rank, hands them the group, or asks them to leave.
class GroupRolePickerPopulator final : public ViewWidgetPopulator {
public:
    static ValueList BuildArgs(const Ref<PelloryGroupMember>& member) { return {member}; }

    static void Describe(Fields<GroupRolePickerPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    void OnMemberInfoUpdate();
    void Refill();
    bool CanChangeToRole(const GroupRole& role) const;

    void OnChangeRole(const Ref<GroupRole>& role);
    void SetRole(const Ref<GroupRole>& role);
    void HandOver(const Ref<GroupRole>& role);
    void OnViewRole(const Ref<GroupRole>& role);

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair roleInfoView;

    Ref<PelloryGroupMember> groupMember;
    std::vector<Ref<PelloryGroupMember>> members;
    /// By role number.
    Dictionary<int, int> roleMemberCounts;
};

} // namespace Pellory
