/*
 * Binds the found groups and their leaderboard entries to two separate fields, which are matched
 * through the group ids.
 */
#include "game/groups/records/groups_packet.h"

#include "game/events/records/leaderboard_entry.h"
#include "game/groups/records/group.h"
#include "runtime/fields.h"

namespace Pellory {

void GroupsPacket::Describe(Fields<GroupsPacket>& fields) {
    fields.Add("groups", &GroupsPacket::groups)
        .Add("group_power_leaderboard_map", &GroupsPacket::groupPowerLeaderboardMap);
}

} // namespace Pellory
