#include "game/core/stores/time_sync_store.h"

#include "engine/frame/frame_time.h"

namespace Pellory {
namespace {

// Outside the store, because the network thread reads it while a restart may be destroying that.
std::atomic<TimeSpan> clientServerTimeDifference;
const ResetOnRestart resetDifference([] { clientServerTimeDifference = TimeSpan(); });

} // namespace

TimeSyncStore::TimeSyncStore() {
    // As it arrives, since it may then wait for the end of a pause.
    const auto read = [](const Value& member, const std::string& key) {
        return std::any(Sync{DateTime::FromUnixSeconds(FromValue<int64_t>(member, key)), CurrentClientTime()});
    };
    AddResponseHook("server_time", {this, read, &TimeSyncStore::OnTimeUpdate});
}

void TimeSyncStore::OnTimeUpdate(const Sync& sync) {
    const auto& [lastSyncServerTime, lastSyncClientTime] = sync;
    const TimeSpan setback = lastSyncClientTime - lastSyncServerTime - ClientServerTimeDifference();
    // Or what has just ended would run again.
    if (std::exchange(isSynced, true) && setback > TimeSpan::Zero() && setback.TotalSeconds() < ANSWER_DELAY)
        return;
    clientServerTimeDifference = lastSyncClientTime - lastSyncServerTime;
    clientServerLocalTimeDifference = lastSyncClientTime.ToLocalTime() - lastSyncServerTime;
}

DateTime TimeSyncStore::CurrentServerTime() const {
    if (const int64_t frame = Time::FrameCount(); frame != currentFrameCount) {
        currentFrameCount = frame;
        cachedCurrentServerTime = CurrentServerTimeThreadSafe();
    }
    return cachedCurrentServerTime;
}

TimeSpan TimeSyncStore::ClientServerTimeDifference() {
    return clientServerTimeDifference;
}

double TimeSyncStore::ServerToClientTimestamp(double serverTimestamp) const {
    return serverTimestamp + ClientServerTimeDifference().TotalSeconds();
}

DateTime TimeSyncStore::ServerToClientDateTime(DateTime serverDateTime) const {
    return serverDateTime + ClientServerTimeDifference();
}

DateTime TimeSyncStore::ServerToLocalClientDateTime(DateTime serverDateTime) const {
    return ServerToClientDateTime(serverDateTime).ToLocalTime();
}

} // namespace Pellory
