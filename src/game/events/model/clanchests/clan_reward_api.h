#pragma once

#include "net/base_api.h"

namespace Pellory {

struct ClanChestRewardStats;
struct RewardCollectingPacket;

/// To collect a chest is to open it; to clear it is to throw it away.
class ClanRewardAPI : public BaseAPI {
public:
    using Success = RemoteSuccessCallback<Ref<RewardCollectingPacket>>;
    using StatsSuccess = RemoteSuccessCallback<Ref<ClanChestRewardStats>>;

    static constexpr const char* collectAllUserClanChestPath = "game/clan_reward/collect_all_user_clan_chest/";
    static constexpr const char* collectUserClanChestPath = "game/clan_reward/open_user_clan_chest/";

    static void GetClanChestRewardStats(StatsSuccess success, RemoteFailureCallback<> failure, bool retry);
    static void GetClanChestRewardStatsForGroup(int groupId, StatsSuccess success, RemoteFailureCallback<> failure,
                                                bool retry);
    static void CollectClanChest(int64_t instanceId, bool withMailReceipt, bool clearOnOpen, Success success,
                                 RemoteFailureCallback<> failure, bool retry);
    static void ClearClanChest(int64_t instanceId, Success success, RemoteFailureCallback<> failure, bool retry);
    /// The server gets a fingerprint of `instanceIds`, which depends on their order.
    static void CollectAll(int clanChestGroupId, const std::vector<int64_t>& instanceIds, bool withMailReceipt,
                           Success success, RemoteFailureCallback<> failure, bool retry);
    static void ClearAll(int clanChestGroupId, Success success, RemoteFailureCallback<> failure, bool retry);
};

} // namespace Pellory
