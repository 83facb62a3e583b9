#pragma once

#include "game/common/ui/awaited_list.h"
#include "game/groups/ui/group_choice_populator.h"

namespace Pellory {

struct GroupsPacket;

/// Groups to join, and the ways to found one, to search and to the player's invitations.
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

    AwaitedList list{*this, widgetData};
    /// Null until they have come.
    Ref<GroupsPacket> recommendedGroups;
};

} // namespace Pellory
