/*
 * Simulates rewarded videos by queueing each outcome as a callback, which `DispatchEvents` later
 * runs on the listener. An ad only becomes ready when its queued callback runs, so
 * `DispatchEvents` must come between `Load` and `Show`. `Show` restarts the stopwatch, which holds
 * back the whole queue until the video is over.
 */
#include "platform/device/ad_service.h"

#include "runtime/console.h"

#include <cmath>

namespace Engine {
namespace {

constexpr double revenuePerShow = 0.01;

AdService* current = nullptr;
// Its constructor makes it the current service.
AdService defaultService(/*videoSeconds=*/5);

} // namespace

// Services form a stack through `previous`, so they must be destroyed in the reverse order of
// their creation.
AdService::AdService(double videoSeconds) : videoSeconds(videoSeconds), previous(std::exchange(current, this)) {}

AdService::~AdService() {
    current = previous;
}

AdService& AdService::Current() {
    return *current;
}

void AdService::Initialize(Settings newSettings, const Handle<IRewardedAdListener>& newListener) {
    settings = std::move(newSettings);
    listener = newListener;
    queuedNotifications.clear();
    readyAdUnits.Clear();
}

double AdService::SecondsLeft() const {
    // With a video of 5 seconds, 3 are left after 2 seconds. After 7 seconds, the result is 0
    // rather than -2.
    return timeSinceShow.IsRunning() ? std::fmax(videoSeconds - timeSinceShow.Elapsed().TotalSeconds(), 0.0) : 0;
}

void AdService::DispatchEvents() {
    const bool isVideoRunning = SecondsLeft() > 0;
    if (isVideoRunning)
        return;
    // The queue is emptied first, so that a listener can call `Load` or `Show` during the loop.
    // What this adds waits for the next call.
    for (const auto& notification : std::exchange(queuedNotifications, {})) {
        if (listener)
            RunAndLogErrors(/*context=*/nullptr, [&] { notification(*listener); });
    }
}

void AdService::Load(const std::string& adUnitId) {
    // There is no real ad to load. `loadFailure` decides whether this fails.
    queuedNotifications.emplace_back([this, adUnitId](IRewardedAdListener& adListener) {
        // This is read at dispatch, so a change after `Load` still counts.
        if (loadFailure)
            return adListener.OnAdLoadFailed(*loadFailure);
        readyAdUnits.Add(adUnitId);
        adListener.OnAdLoaded();
    });
}

void AdService::Show(const std::string& adUnitId, const std::string& placement) {
    // There is no real video. If the ad was loaded, `viewing` decides how this ends.
    const bool wasReady = readyAdUnits.Remove(adUnitId);
    if (!wasReady || viewing == Viewing::FailsToDisplay) {
        queuedNotifications.emplace_back([](IRewardedAdListener& adListener) { adListener.OnAdDisplayFailed(); });
        return;
    }
    shownPlacements.push_back(placement);
    timeSinceShow.Restart();
    const AdRevenue revenue{name, adUnitId, "REWARDED", revenuePerShow};
    queuedNotifications.emplace_back(
        [revenue](IRewardedAdListener& adListener) { adListener.OnAdRevenuePaid(revenue); });
    // With `ClosedEarly`, the revenue is still reported, but the reward is skipped.
    if (viewing == Viewing::Watched)
        queuedNotifications.emplace_back([](IRewardedAdListener& adListener) { adListener.OnAdReceivedReward(); });
    queuedNotifications.emplace_back([](IRewardedAdListener& adListener) { adListener.OnAdHidden(); });
}

} // namespace Engine
