#pragma once

#include "runtime/value.h"

namespace Pellory {

class GroupDisplaySetting;
struct Group;
struct GroupRole;
struct LeaderboardGroupDataItem;
struct PelloryGroupMember;

/// Fills the widget data that describes a group, a role or a member.
class GroupWidgetDataFactory {
public:
    /// Writes the group's tag, name, description and number of members. If `group` is null, writes that the user is in
    /// no group.
    static void PopulateGroupPreview(const DictionaryRef& data, const Ref<Group>& group);
    /// Writes the same as `PopulateGroupPreview`, and also whether the player is a member, and whether they can join.
    static void PopulateGroup(const DictionaryRef& data, const Ref<Group>& group);
    /// Writes the group's rank and score on the leaderboard. If `entry` is null, writes `settings.noDataString` for
    /// both.
    static void PopulateGroupLeaderboard(const DictionaryRef& data, const Ref<LeaderboardGroupDataItem>& entry,
                                         const GroupDisplaySetting& settings);
    static void PopulateGroupRole(const DictionaryRef& data, const Group& group, const GroupRole& role,
                                  int memberCount);
    /// Writes the member's name and avatar. For a member of the player's own group, also writes what the player's role
    /// lets them see and do.
    static void PopulateGroupMember(const DictionaryRef& data, const Ref<PelloryGroupMember>& member);
};

} // namespace Pellory
