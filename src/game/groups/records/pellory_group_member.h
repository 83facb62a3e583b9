#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Pellory {

struct AvatarCounterUnit;
struct Group;
struct User;

/// A member of a group, as the lists of members show them.
struct PelloryGroupMember : Object {
    int userId = 0;
    std::string username;
    int role = 0;
    std::optional<int64_t> lastLoggedIn;
    std::optional<bool> online;
    int groupId = 0;
    std::string groupName;
    int townhallLevel = 0;
    std::optional<uint64_t> power;
    std::optional<int> worldId;
    std::optional<int> x;
    std::optional<int> y;
    std::string title;
    int avatarId = 0;
    int avatarType = 0;

    static void Describe(Fields<PelloryGroupMember>& fields);
};

class PelloryGroupMemberExtension {
public:
    static bool HasLocation(const PelloryGroupMember& member) { return member.x && member.y; }
    static std::optional<RealmCoordinate> GetRealmCoordinate(const PelloryGroupMember& member);
    static bool IsPlayer(const PelloryGroupMember& member);
    /// Returns the member's avatar, or null if `avatarId` is not the id of one.
    static Ref<AvatarCounterUnit> GetAvatar(const PelloryGroupMember& member);
    /// Throws `ArgumentError` if the member belongs to another group.
    static Ref<User> ToUser(const PelloryGroupMember& member, const Group& group);
    /// Compares by role, then by power, then by name. Senior roles and higher power come first.
    static int Compare(const PelloryGroupMember& a, const PelloryGroupMember& b);
};

/// The members of the player's own group.
struct GroupMemberInfo : Object {
    std::vector<Ref<PelloryGroupMember>> members;
    std::optional<int> onlineMemberCount;
    std::optional<int> joinRequestCount;

    void DropMissing() { std::erase(members, nullptr); }
    static void Describe(Fields<GroupMemberInfo>& fields);
};

struct GroupMembersPacket : Object {
    std::vector<Ref<PelloryGroupMember>> groupMembers;

    void DropMissing() { std::erase(groupMembers, nullptr); }
    static void Describe(Fields<GroupMembersPacket>& fields);
};

} // namespace Pellory
