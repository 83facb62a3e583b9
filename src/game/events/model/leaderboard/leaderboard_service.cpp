#include "game/events/model/leaderboard/leaderboard_service.h"

#include "game/core/stores/time_sync_store.h"

namespace Pellory {
namespace {

struct CachedLeaderboard {
    Ref<LeaderboardPacket> packet;
    /// When the packet was received, as a timestamp of the device's clock.
    double lastUpdated = 0;
};

/// The latest answers for the local leaderboard (index 0) and the global one (index 1). They needn't be cleared at a
/// restart, because the client always requests the current leaderboard anyway.
std::array<CachedLeaderboard, 2> cachedGroupStatusLeaderboards;

} // namespace

void LeaderboardService::GetCachedGroupStatusLeaderboard(bool global, LeaderboardAPI::Success success,
                                                         RemoteFailureCallback<> failure, bool ignoreCache,
                                                         bool retry) {
    const CachedLeaderboard cached = cachedGroupStatusLeaderboards[global];
    const double age = TimeSyncStore::CurrentClientTimestamp() - cached.lastUpdated;
    const bool isCachedPacketRecent = cached.packet && age <= GROUP_LEADERBOARD_CACHE_SECONDS;
    // Passes on the last answer, so that the caller can show it until the new one arrives.
    if (success && !ignoreCache && isCachedPacketRecent)
        success(cached.packet);

    const auto onAnswer = [global, success](const Ref<LeaderboardPacket>& packet) {
        cachedGroupStatusLeaderboards[global] = {packet, TimeSyncStore::CurrentClientTimestamp()};
        if (success)
            success(packet);
    };
    LeaderboardAPI::GetGroupStatusLeaderboard(global, onAnswer, failure, retry);
}

} // namespace Pellory
