#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;
struct PelloryGroupMember;

/// Lists the members of a group, sorted by role. For the player's own group, the list follows the changes in
/// `GroupStore`.
class GroupMemberListPopulator final : public ViewWidgetPopulator {
public:
    /// If `members` is empty, the view requests them from the server.
    static ListRef BuildArgs(const Ref<Group>& group, const std::vector<Ref<PelloryGroupMember>>& members = {}) {
        return {group, members};
    }

    static void Describe(Fields<GroupMemberListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    void FetchMembers();
    void OnMemberInfoUpdate();
    void SetMembers(std::vector<Ref<PelloryGroupMember>> newMembers);
    void Refill();

    void OnChangeRole(const Ref<PelloryGroupMember>& member);
    void OnKick(const Ref<PelloryGroupMember>& member);
    void OnLocate(const Ref<PelloryGroupMember>& member);

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair profileMiniView;
    ViewLayerPair roleInfoView;
    ViewLayerPair rolePickerView;

    AwaitedList listStatus{*this, widgetData};
    Ref<Group> group;
    std::vector<Ref<PelloryGroupMember>> members;
};

} // namespace Pellory
