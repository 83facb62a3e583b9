#pragma once

#include "runtime/callback.h"
#include "runtime/clock.h"
#include "runtime/hash_set.h"

#include <optional>
#include <string>

namespace Engine {

struct AdRevenue {
    std::string networkName;
    std::string adUnitId;
    std::string adFormat;
    /// In US dollars.
    double revenue = 0;
};

class IRewardedAdListener {
public:
    virtual ~IRewardedAdListener() = default;

    virtual void OnAdLoaded() = 0;
    virtual void OnAdLoadFailed(const std::string& message) = 0;
    /// Each video ends with either `OnAdDisplayFailed` or `OnAdHidden`. If the player has earned a reward,
    /// `OnAdReceivedReward` comes before `OnAdHidden`.
    virtual void OnAdDisplayFailed() = 0;
    virtual void OnAdHidden() = 0;
    virtual void OnAdReceivedReward() = 0;
    virtual void OnAdRevenuePaid(const AdRevenue& revenue) = 0;
};

/// A local stand-in for the platform's service for rewarded videos. The listener is notified in `DispatchEvents`, but
/// not while a video is running. A new `AdService` replaces the current one for as long as it exists. Only for the main
/// thread.
class AdService {
public:
    static constexpr const char* name = "local";

    enum class Viewing { Watched, ClosedEarly, FailsToDisplay };

    struct Settings {
        std::string sdkKey;
        std::string userId;
        bool creativeDebugger = false;
    };

    explicit AdService(double videoSeconds = 0);
    AdService(const AdService&) = delete;
    AdService& operator=(const AdService&) = delete;
    ~AdService();

    static AdService& Current();

    /// Sets up the service. Ads that were loaded before can't be shown any more.
    void Initialize(Settings newSettings, const Handle<IRewardedAdListener>& newListener);
    void DispatchEvents();

    void Load(const std::string& adUnitId);
    bool IsReady(const std::string& adUnitId) const { return listener && readyAdUnits.Contains(adUnitId); }
    /// Shows a loaded ad. After that, the ad must be loaded again.
    void Show(const std::string& adUnitId, const std::string& placement);

    /// Returns how many seconds are left of the current video, or 0 if there is none. The game uses this to show
    /// something in place of the video.
    double SecondsLeft() const;

    /// Opens the service's own screen for developers. This stand-in has no such screen, and only counts the calls.
    void ShowMediationDebugger() { ++debuggerShowings; }
    int debuggerShowings = 0;

    /// If this is set, loading an ad fails with this message.
    std::optional<std::string> loadFailure;
    Viewing viewing = Viewing::Watched;
    /// The length of all videos. If it is 0, a video ends at once.
    double videoSeconds;
    /// The placement of each ad that was shown. The oldest is the first.
    std::vector<std::string> shownPlacements;

private:
    AdService* previous;
    Stopwatch timeSinceShow;
    Settings settings;
    Handle<IRewardedAdListener> listener;
    std::vector<Callback<void(IRewardedAdListener&)>> queuedNotifications;
    HashSet<std::string> readyAdUnits;
};

} // namespace Engine
