#pragma once

#include "runtime/enum_names.h"
#include "runtime/fields_fwd.h"
#include "runtime/value.h"

namespace Pellory {

NAMED_ENUM(GroupRolePower,
           DISBAND = 1,
           CHANGE_NAME = 2,
           CHANGE_ROLE = 3,
           KICK = 4,
           ACCEPT_JOIN = 6,
           EDIT_NOTICE = 9,
           EDIT_TOPIC = 10,
           DIPLOMACY_SET_MESSAGE = 11,
           DIPLOMACY_DELETE_MESSAGE = 12,
           DIPLOMACY_BLOCK_USER = 13,
           PLACE_HOLDER = 14,
           CHANGE_GROUP_AVATAR = 16,
           VIEW_MEMBER_LOCATION = 17,
           SEND_GROUP_MAIL = 18,
           START_RAID = 19,
           CANCEL_RAID = 20,
           VIEW_MEMBER_LAST_LOGIN = 21,
           SET_GROUP_COORDINATE = 22,
           AUTO_DEGRADE_INACTIVE = 23,
           AUTO_DEGRADE_NEWBIE_AND_INACTIVE = 24,
           CHANGE_LANGUAGE = 25);

/// The name and the description of a `GroupRolePower`, as the player sees them.
struct GroupPermission : SharedRecord {
    GroupRolePower permissionId{};
    std::string name;
    std::string description;
    bool active = false;

    static void Describe(Fields<GroupPermission>& fields);
};

/// A role that a player can have in a group. It determines what they may do.
struct GroupRole : SharedRecord {
    /// Stands for no role, for example if a player is in no group.
    static constexpr int NO_ROLE = -1;

    static constexpr const char* OWNER = "OWNER";
    static constexpr const char* STARTING = "STARTING";
    /// The type of the role of players who have asked to join and are not accepted yet.
    static constexpr const char* PENDING = "PENDING";

    /// The number of the role. More senior roles have lower numbers.
    int role = 0;
    std::string roleType;
    /// The limit for the number of members with this role. A group can have its own limit instead, but no higher one
    /// than `maxCap`.
    std::optional<int> defaultCap;
    std::optional<int> maxCap;
    std::optional<int> sortOrder;
    std::string name;
    std::string description;
    SharedDictionary style;
    std::vector<GroupRolePower> permissionIds;
    bool active = false;

    static void Describe(Fields<GroupRole>& fields);
};

class GroupRoleExtension {
public:
    static bool IsOwner(const GroupRole& role) { return role.roleType == GroupRole::OWNER; }
    static bool IsStarting(const GroupRole& role) { return role.roleType == GroupRole::STARTING; }
    static bool IsPending(const GroupRole& role) { return role.roleType == GroupRole::PENDING; }
};

} // namespace Pellory
