#pragma once

#include "app/base_application.h"
#include "foundation/singletons/derived_singleton.h"
#include "net/exponential_backoff.h"
#include "net/remote_callbacks.h"
#include "runtime/time_span.h"

#include <optional>

namespace Pellory {

class CrashReportHelper;
class PelloryConfig;
class PelloryMetricsManager;
struct LoginPacket;
struct StartupNotice;

/// The game's application object, which stands in the first scene and makes every store.
class PelloryApplication : public DerivedSingleton<PelloryApplication, BaseApplication> {
public:
    static void Describe(Fields<PelloryApplication>& fields);

    /// Returns to the first scene, and so to a new application, new stores and a new login. It takes some frames.
    static void Restart();
    static bool IsRestarting();
    /// The next login also deletes the cached tables.
    static void ClearTechTreeAndRestart();
    /// An alert whose only way out is a restart.
    static void ShowRestartPopup(const std::string& error);

    Ref<RemoteClientConfiguration> ServerConfiguration() const override;
    /// The version, a dot and the build number.
    std::string ClientVersion() const override;

    bool IsAnalyticsServiceEnabled() const;

    /// The stores must have the login packet's configuration and game state by now.
    void OnLogin() override;
    void OnPause() override;
    /// The base's runs only once the server has agreed.
    void OnResume() override;
    /// Asks the server to take up the session again, unless that is being asked already.
    void ResumeConnection();
    /// Asks the server for the player's state, since it may know more than the client. One call waits at a time, and
    /// the next follows some seconds later.
    void CatchUp();
    /// For whatever the server refuses to a tap: the game may show what is over, or the whole session may have ended.
    static void CatchUpAfterRefusal(const Value& answer);

    void RestartSubscription(bool force = false) override;
    void OnSubscriptionConnected() override;
    void OnSubscriptionDisconnected() override;

    /// The orderly exit that the back key offers.
    void QuitApplicationAndroid();

    /// Null for the shipped one.
    Ref<PelloryConfig> config;
    /// When the server last sent all of the player's state at a login or a resume, unless a subscription has been lost
    /// since.
    std::optional<TimeSpan> stateTime;
    /// Null until the analytics service is ready.
    Ref<Object> analyticsApp;

protected:
    void OnUpdate() override;
    void PreInitialize() override;
    void Initialize() override;
    void InstantiatePreferenceStore() override;
    void InstantiateAuthStore() override;
    void InstantiateUserStore() override;
    void InstantiateAllyStore() override;

private:
    static void MuteAudio();
    static void UnmuteAudio();
    static void ShowAlert(const std::string& title, const std::string& message, const std::string& buttonText,
                          const Completion<>& closeAction = {});

    void OnBackPressed();
    void PublishConfig();
    void TrackCallsInFlight();
    static void CreateStores();

    void InitializeMetrics();
    void OnAnalyticsReady();

    using Resumed = RemoteSuccessCallback<Ref<LoginPacket>>;
    static void RequestState(Resumed success, RemoteFailureCallback<> failure, bool retry = false);
    void ExecuteResumeConnection();
    void OnConnectionResumed(const Ref<LoginPacket>& packet);
    Routine AskForMissedState();
    void OnCatchUpFailed(const Value& data, const std::string& message);
    void OnResumeFailed(const Value& data, const std::string& message);
    /// After an answer with all of the player's state but the errands and messages, and only their part of the city.
    void CompleteState();
    static void ShowResumeNotice(const StartupNotice& notice);

    Ref<PelloryMetricsManager> metricsManager;
    Ref<CrashReportHelper> crashReportHelper;
    /// From the login on, also through a pause.
    bool hasSession = false;
    /// Stays set after a refusal, until the restart.
    bool resumingConnection = false;
    bool hasMissedState = false;
    ExponentialBackoff catchUpPause{5, 2, 40};
    Ref<RunningRoutine> catchingUp;
};

} // namespace Pellory
