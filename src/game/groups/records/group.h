#pragma once

#include "game/realm/records/realm_coordinate.h"
#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct GroupRole;

/// A group's public card.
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
    /// The group's own limits, by role number.
    Dictionary<int, int> roleLimit;

    /// By id.
    bool Equals(const Object& other) const override;
    int32_t GetHashCode() const override { return id; }
    static void Describe(Fields<Group>& fields);
};

class GroupExtension {
public:
    /// Null for a number that the table lacks.
    static Ref<GroupRole> GetGroupRole(int role);
    /// How many members may hold the role; nothing when there is no limit.
    static std::optional<int> GetRoleLimit(const Group& group, const GroupRole& role);
    static bool IsFull(const Group& group) { return group.memberLimit && group.memberCount >= *group.memberLimit; }
};

/// A player's membership of a group.
struct UserGroupInfo : Object {
    int groupId = 0;
    std::string groupName;
    std::string groupTag;
    std::optional<int> groupAvatarId;
    /// The pending role while a request to join waits.
    int role = 0;
    std::string title;

    static void Describe(Fields<UserGroupInfo>& fields);
};

/// The place on the map that a group has chosen as its own.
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
