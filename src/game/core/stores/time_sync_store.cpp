#include "game/core/stores/time_sync_store.h"

#include "engine/frame/frame_time.h"

namespace Pellory {
namespace {

// This is not a member of the store, so that any thread can read it, even while a restart destroys the store.
std::atomic<TimeSpan> clientServerTimeDifference;
const ResetOnRestart resetDifference([] { clientServerTimeDifference = TimeSpan(); });

} // namespace

TimeSyncStore::TimeSyncStore() {
    // Reads the device's clock as soon as the answer arrives. The hook itself may run much later, for example if the
    // game is paused.
    const auto readWithClientTime = [](const Value& timestamp, const std::string& nameInErrors) {
        return std::any(
            Sync{DateTime::FromUnixSeconds(FromValue<int64_t>(timestamp, nameInErrors)), CurrentClientTime()});
    };
    AddResponseHook("server_time", {this, readWithClientTime, &TimeSyncStore::OnTimeUpdate});
}

void TimeSyncStore::OnTimeUpdate(const Sync& sync) {
    const auto& [lastSyncServerTime, lastSyncClientTime] = sync;
    const bool wasSynced = std::exchange(isSynced, true);
    const TimeSpan clientIsAheadBy = lastSyncClientTime - lastSyncServerTime;
    const TimeSpan clientWasAheadBy = ClientServerTimeDifference();
    const TimeSpan setback = clientIsAheadBy - clientWasAheadBy;
    // The time in an answer can be too early by a few seconds; see `MAX_ANSWER_DELAY`. So after the first answer, the
    // clock isn't set back by so little. Otherwise, countdowns would go back, too.
    if (wasSynced && setback > TimeSpan::Zero() && setback.TotalSeconds() < MAX_ANSWER_DELAY)
        return;
    clientServerTimeDifference = clientIsAheadBy;
    // This also contains the time zone's offset, because the server's time is in UTC.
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
