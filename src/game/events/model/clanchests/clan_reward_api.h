#pragma once

#include "net/base_api.h"

namespace Pellory {

struct ClanChestRewardStats;
struct RewardCollectingPacket;

/// The server calls about crew chests. "Collect" means to open a chest, and "clear" means to remove an opened chest.
class ClanRewardAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;
    using StatsSuccess = RemoteSuccessCallback<Ref<ClanChestRewardStats>>;

    static constexpr const char* collectAllUserClanChestPath = "game/clan_reward/collect_all_user_clan_chest/";
    static constexpr const char* collectUserClanChestPath = "game/clan_reward/open_user_clan_chest/";

    static void GetClanChestRewardStats(StatsSuccess success, RemoteFailureCallback<> failure, bool retry);
    static void GetClanChestRewardStatsForGroup(int groupId, StatsSuccess success, RemoteFailureCallback<> failure,
                                                bool retry);
    static void CollectClanChest(int64_t instanceId, bool sendReceiptByMail, bool clearOnOpen, Success success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void ClearClanChest(int64_t instanceId, Success success, RemoteFailureCallback<> failure, bool retry);
    /// Opens all chests of a group. Sends a hash of `instanceIds`, with which the server checks that it has the same
    /// chests in the same order.
    static void CollectAll(int clanChestGroupId, const std::vector<int64_t>& instanceIds, bool sendReceiptByMail,
                           Success success, RemoteFailureCallback<> failure, bool retry);
    static void ClearAll(int clanChestGroupId, Success success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
