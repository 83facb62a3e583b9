#pragma once

#include "runtime/dictionary.h"
#include "runtime/fields_fwd.h"

namespace Pellory {

struct Group;
struct LeaderboardGroupDataItem;

/// The answer to a search for groups, or to a request for recommended groups.
struct GroupsPacket : Object {
    std::vector<Ref<Group>> groups;
    /// The keys are group ids.
    Dictionary<int, Ref<LeaderboardGroupDataItem>> groupPowerLeaderboardMap;

    static void Describe(Fields<GroupsPacket>& fields);
};

} // namespace Pellory
