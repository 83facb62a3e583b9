#include "game/events/model/leaderboard/leaderboard_service.h"

#include "game/core/stores/time_sync_store.h"

namespace Pellory {
namespace {

struct CachedLeaderboard {
    Ref<LeaderboardPacket> packet;
    /// By the device's clock.
    double lastUpdated = 0;
};

/// The local one and the global one. They outlast a restart, since the server's answer always follows.
std::array<CachedLeaderboard, 2> cachedGroupStatusLeaderboard;

} // namespace

void LeaderboardService::GetCachedGroupStatusLeaderboard(bool global, LeaderboardAPI::Success success,
                                                         RemoteFailureCallback<> failure, bool force, bool retry) {
    const CachedLeaderboard cached = cachedGroupStatusLeaderboard[global];
    const double age = TimeSyncStore::CurrentClientTimestamp() - cached.lastUpdated;
    if (success && !force && cached.packet && age <= GROUP_LEADERBOARD_CACHE_SECONDS)
        success(cached.packet);

    const auto onAnswer = [global, success](const Ref<LeaderboardPacket>& packet) {
        cachedGroupStatusLeaderboard[global] = {packet, TimeSyncStore::CurrentClientTimestamp()};
        if (success)
            success(packet);
    };
    LeaderboardAPI::GetGroupStatusLeaderboard(global, onAnswer, failure, retry);
}

} // namespace Pellory
