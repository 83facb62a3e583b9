#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;
struct GroupsPacket;

/// Groups to join, and the ways to found one, to search and to the player's invitations.
class GroupListPopulator final : public ViewWidgetPopulator {
public:
    static void Describe(Fields<GroupListPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void StartRuntimePopulating() override;

private:
    void Refill();
    void OnView(const Ref<Group>& group);
    void OnRequestJoin(const Ref<Group>& group);

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair groupInfoView;
    ViewLayerPair createGroupView;
    ViewLayerPair groupInboxView;
    ViewLayerPair groupSearchView;

    /// Null until they have come.
    Ref<GroupsPacket> recommendedGroups;
};

} // namespace Pellory
