#pragma once

#include "runtime/value.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;
struct GroupRole;
struct LeaderboardGroupDataItem;
struct PelloryGroupMember;

/// Writes what the screens of groups show of a group, a rank or a member.
class GroupWidgetDataFactory {
public:
    /// Without a group it says that the player is in none.
    static void PopulateGroupPreview(const ValueDictionary& data, const Ref<Group>& group);
    /// The same, and what the player may do about it.
    static void PopulateGroup(const ValueDictionary& data, const Ref<Group>& group);
    /// Null for a group that is not ranked.
    static void PopulateGroupLeaderboard(const ValueDictionary& data, const Ref<LeaderboardGroupDataItem>& entry,
                                         const GroupDisplaySetting& settings);
    static void PopulateGroupRole(const ValueDictionary& data, const Group& group, const GroupRole& role,
                                  int memberCount);
    /// Only crewmates learn more than a member's name, and what they may do depends on their rank.
    static void PopulateGroupMember(const ValueDictionary& data, const Ref<PelloryGroupMember>& member);
};

} // namespace Pellory
