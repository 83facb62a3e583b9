#pragma once

#include "game/common/ui/view_widget_populator.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

struct ClanChestRewardStats;
struct Group;
struct LeaderboardPacket;
struct PelloryGroupMember;

class GroupDisplaySetting;

/// One group's card, and the ways to its members, chests and so on. It follows the player's own group as that changes,
/// and keeps what it last showed when the player leaves.
class GroupInfoPopulator final : public ViewWidgetPopulator {
public:
    /// Without the card it is asked for.
    static ValueList BuildArgs(int groupId) { return {groupId}; }
    static ValueList BuildArgs(int groupId, const Ref<Group>& card) { return {groupId, card}; }

    static void Describe(Fields<GroupInfoPopulator>& fields);

protected:
    void RuntimeInitialize() override;
    void RuntimeSetup(const ValueList& args) override;
    void StartRuntimePopulating() override;

private:
    bool IsOwn() const;
    void LoadGroup();
    void LoadChestStats();
    void LoadStanding();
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
    /// These three are null or empty until they are known.
    Ref<Group> group;
    std::vector<Ref<PelloryGroupMember>> members;
    Ref<ClanChestRewardStats> chestStats;
    /// What the screen and each of its cells show.
    ValueDictionary groupData;
};

} // namespace Pellory
