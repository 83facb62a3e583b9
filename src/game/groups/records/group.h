#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct GroupRole;

/// The data about a group that every player can see.
struct Group : Object {
    int id = 0;
    int ownerId = 0;
    std::optional<int> groupAvatarId;
    std::string name;
    std::string tag;
    std::string description;
    std::optional<int> memberLimit;
    std::string language;
    bool allowJoin = false;
    bool autoAcceptJoin = false;
    int memberCount = 0;
    /// The group's own limits for the number of members with a role. The keys are role numbers.
    Dictionary<int, int> roleLimit;

    /// Groups are equal if they have the same id.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return id; }
    static void Describe(Fields<Group>& fields);
};

class GroupExtension {
public:
    /// Returns the role with this number, or null if the table has none.
    static Ref<GroupRole> GetGroupRole(int role);
    /// Returns how many members can have this role, or null if there is no limit.
    static std::optional<int> GetRoleLimit(const Group& group, const GroupRole& role);
    static bool IsFull(const Group& group) { return group.memberLimit && group.memberCount >= *group.memberLimit; }
};

/// A player's membership in a group.
struct UserGroupInfo : Object {
    int groupId = 0;
    std::string groupName;
    std::string groupTag;
    std::optional<int> groupAvatarId;
    /// The number of the player's role. While their request to join is pending, this is the role of the type
    /// `GroupRole::PENDING`.
    int role = 0;
    std::string title;

    static void Describe(Fields<UserGroupInfo>& fields);
};

/// The position in the city that a group has chosen for itself.
struct GroupCoordinate : Object {
    int groupId = 0;
    int worldId = 0;
    int x = 0;
    int y = 0;

    static void Describe(Fields<GroupCoordinate>& fields);
};

class GroupCoordinateExtension {
public:
    static RealmCoordinate GetCoordinate(const GroupCoordinate& place) { return {place.x, place.y}; }
};

} // namespace Pellory
