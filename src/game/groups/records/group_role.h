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

/// How a power is shown.
struct GroupPermission : SharedRecord {
    GroupRolePower permissionId{};
    std::string name;
    std::string description;
    bool active = false;

    static void Describe(Fields<GroupPermission>& fields);
};

/// A rank within a group.
struct GroupRole : SharedRecord {
    /// The role number of a player who is in no group.
    static constexpr int NO_ROLE = -1;

    static constexpr const char* OWNER = "OWNER";
    static constexpr const char* STARTING = "STARTING";
    /// Has asked to join and is not yet accepted.
    static constexpr const char* PENDING = "PENDING";

    /// The smaller the number, the more senior the rank.
    int role = 0;
    std::string roleType;
    /// How many may hold the role unless the group sets its own limit, and how many at the most.
    std::optional<int> defaultCap;
    std::optional<int> maxCap;
    std::optional<int> sortOrder;
    std::string name;
    std::string description;
    ValueDictionary style;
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
