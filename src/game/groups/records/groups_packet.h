#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Group;
struct LeaderboardGroupDataItem;

/// The groups that a search or a look-up found.
struct GroupsPacket : Object {
    std::vector<Ref<Group>> groups;
    /// By group id.
    Dictionary<int, Ref<LeaderboardGroupDataItem>> groupPowerLeaderboardMap;

    static void Describe(Fields<GroupsPacket>& fields);
};

} // namespace Pellory
