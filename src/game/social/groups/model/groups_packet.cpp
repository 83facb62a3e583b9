/*
 * Maps the groups and their power leaderboards to the keys under which the packet carries them.
 */
#include "game/social/groups/model/groups_packet.h"

#include "game/events/model/leaderboard_entry.h"
#include "game/social/groups/model/group.h"
#include "runtime/fields.h"

namespace Pellory {

void GroupsPacket::Describe(Fields<GroupsPacket>& fields) {
    fields.Add("groups", &GroupsPacket::groups)
        .Add("group_power_leaderboard_map", &GroupsPacket::groupPowerLeaderboardMap);
}

} // namespace Pellory
