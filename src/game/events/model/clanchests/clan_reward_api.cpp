/*
 * Sends the requests about crew chests over the socket, and the caller decides whether each may be
 * retried. Nothing here changes the stored chests. `ClanRewardStore` does that when an answer
 * contains `user_clan_chests`.
 */
#include "game/events/model/clanchests/clan_reward_api.h"

#include "foundation/utility/encoding_utilities.h"
#include "game/common/records/reward_collecting_packet.h"
#include "game/events/records/user_clan_chest.h"

namespace Pellory {

void ClanRewardAPI::GetClanChestRewardStats(StatsSuccess success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/clan_reward/get_user_clan_chest_reward_stats/", {}, success, failure, OverSocket(retry));
}

void ClanRewardAPI::GetClanChestRewardStatsForGroup(int groupId, StatsSuccess success, RemoteFailureCallback<> failure,
                                                    bool retry) {
    // The group's id is called `group_id` here, but `clan_chest_group_id` in the two calls that
    // handle a whole group of chests.
    Call("game/clan_reward/get_group_clan_chest_reward_stats/", {{"group_id", groupId}}, success, failure,
         OverSocket(retry));
}

void ClanRewardAPI::CollectClanChest(int64_t instanceId, bool sendReceiptByMail, bool clearOnOpen, Success success,
                                     RemoteFailureCallback<> failure, bool retry) {
    // `ClanRewardStore` recognises the answer by this path and then keeps the group's other
    // chests, even if the answer contains only the opened one.
    Call(collectUserClanChestPath,
         {{"instance_id", instanceId}, {"with_mail_receipt", sendReceiptByMail}, {"clear_on_open", clearOnOpen}},
         success, failure, OverSocket(retry));
}

void ClanRewardAPI::ClearClanChest(int64_t instanceId, Success success, RemoteFailureCallback<> failure, bool retry) {
    Call("game/clan_reward/clear_user_clan_chest/", {{"instance_id", instanceId}}, success, failure, OverSocket(retry));
}

// The store treats the chests in this answer as complete for their groups, and removes any others
// that it holds for these groups.
void ClanRewardAPI::CollectAll(int clanChestGroupId, const std::vector<int64_t>& instanceIds, bool sendReceiptByMail,
                               Success success, RemoteFailureCallback<> failure, bool retry) {
    // Despite its name, `GetBase64EncodedLongList` returns a hash. With it, the server checks that it has the same
    // chests.
    Call(collectAllUserClanChestPath,
         {{"clan_chest_group_id", clanChestGroupId},
          {"hashed_instance_ids", EncodingUtilities::GetBase64EncodedLongList(instanceIds)},
          {"with_mail_receipt", sendReceiptByMail}},
         success, failure, OverSocket(retry));
}

void ClanRewardAPI::ClearAll(int clanChestGroupId, Success success, RemoteFailureCallback<> failure, bool retry) {
    // Unlike `CollectAll`, this sends no hash of the chests, only the group.
    Call("game/clan_reward/clear_all_user_clan_chest/", {{"clan_chest_group_id", clanChestGroupId}}, success, failure,
         OverSocket(retry));
}

} // namespace Pellory
