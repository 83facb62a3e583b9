#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct ClanChestRewardStats;
struct Group;
struct LeaderboardPacket;
struct PelloryGroupMember;

class GroupDisplaySetting;

/// Shows a group, with buttons for its members, its chests and more. If it is the player's own group, the screen
/// follows the changes in `GroupStore`.
class GroupInfoPopulator final : public ViewWidgetPopulator {
public:
    /// Creates the arguments of the view. Without `group`, the view gets the group from `GroupStore` or the server.
    static ListRef BuildArgs(int groupId) { return {groupId}; }
    static ListRef BuildArgs(int groupId, const Ref<Group>& group) { return {groupId, group}; }

    static void Describe(Fields<GroupInfoPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ListRef& args) override;
    void StartRuntimePopulating() override;

private:
    bool IsOwnOrPendingGroup() const;
    void LoadGroup();
    void LoadChestStats();
    void LoadRankAndScore();
    void Refill();
    std::string OwnerName() const;
    void OnGroupStatusLeaderboardUpdate(const Ref<LeaderboardPacket>& packet);

    void OnViewMembers();
    void OnRequestJoin();

    Ref<GroupDisplaySetting> settings;
    ViewLayerPair membersView;
    ViewLayerPair chestsView;
    ViewLayerPair helpView;
    ViewLayerPair groupInboxView;
    ViewLayerPair leaderboardView;
    std::string menuChildView;

    int groupId = 0;
    /// This and the next two fields are null or empty until the client has received them.
    Ref<Group> group;
    std::vector<Ref<PelloryGroupMember>> members;
    Ref<ClanChestRewardStats> chestStats;
    /// The widget data that the screen and each of its cells receive.
    DictionaryRef groupData;
};

} // namespace Pellory
