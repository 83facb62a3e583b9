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
    /// A show ends in one of these two. Its reward, if it earns one, comes before.
    virtual void OnAdDisplayFailed() = 0;
    virtual void OnAdHidden() = 0;
    virtual void OnAdReceivedReward() = 0;
    virtual void OnAdRevenuePaid(const AdRevenue& revenue) = 0;
};

/// The local stand-in for the platform's rewarded-video service. Every answer waits for `DispatchEvents`, and for the
/// end of the video that runs. A new one is current for as long as it lives. Main thread only.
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

    /// Forgets what was loaded.
    void Initialize(Settings newSettings, const Handle<IRewardedAdListener>& newListener);
    void DispatchEvents();

    void Load(const std::string& adUnitId);
    bool IsReady(const std::string& adUnitId) const { return listener && readyAdUnits.Contains(adUnitId); }
    /// Uses up the loaded ad.
    void Show(const std::string& adUnitId, const std::string& placement);

    /// Of the video that runs, or 0. Whoever asks may draw something in its place.
    double SecondsLeft() const;

    /// The service's own screen for developers.
    void ShowMediationDebugger() { ++debuggerShowings; }
    int debuggerShowings = 0;

    /// While set, loads fail with this message.
    std::optional<std::string> loadFailure;
    Viewing viewing = Viewing::Watched;
    /// With 0, a video ends at once.
    double videoSeconds;
    /// The placement of every show, in order.
    std::vector<std::string> shown;

private:
    AdService* previous;
    Stopwatch sinceShow;
    Settings settings;
    Handle<IRewardedAdListener> listener;
    std::vector<Callback<void(IRewardedAdListener&)>> events;
    HashSet<std::string> readyAdUnits;
};

} // namespace Engine
