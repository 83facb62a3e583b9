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

/// The game's application object. It is created in the first scene, and creates all stores.
class PelloryApplication : public DerivedSingleton<PelloryApplication, BaseApplication> {
public:
    static void Describe(Fields<PelloryApplication>& fields);

    /// Restarts the game within its process: loads the first scene again, with a new application object, new stores and
    /// a new login. This takes some frames.
    static void Restart();
    static bool IsRestarting();
    /// Restarts the game, and deletes the cached tables before the next login.
    static void ClearTechTreeAndRestart();
    /// Shows an error message whose only button restarts the game.
    static void ShowRestartPopup(const std::string& error);

    Ref<RemoteClientConfiguration> ServerConfiguration() const override;
    /// The version, a dot and the build number.
    std::string ClientVersion() const override;

    bool IsAnalyticsServiceEnabled() const;

    /// Starts what needs a logged-in player, such as the help desk. Call this when the stores have received the
    /// configuration and the game state of the login.
    void OnLogin() override;
    void OnPause() override;
    /// Asks the server to resume the session, if the player is logged in. `BaseApplication::OnResume` only runs when
    /// the server has done so.
    void OnResume() override;
    /// Asks the server to resume the session after a pause. Does nothing if the client is already asking.
    void ResumeConnection();
    /// Requests the game state, in case the client has missed changes. If such a request is already under way, another
    /// one follows some seconds after it.
    void CatchUp();
    /// Requests the game state after the server has refused a call. The client may show something that no longer
    /// exists, or the session may have ended. `answer` is the server's error answer. If it is null, this function does
    /// nothing.
    static void CatchUpAfterRefusal(const Value& answer);

    void RestartSubscription(bool force = false) override;
    void OnSubscriptionConnected() override;
    void OnSubscriptionDisconnected() override;

    /// Saves the preferences, schedules the local notifications, and quits the game. This runs when the player has
    /// pressed the back key and confirmed that they want to leave.
    void QuitApplicationAndroid();

    /// Replaces the configuration that ships with the build. May be null.
    Ref<PelloryConfig> config;
    /// When the server last sent the whole game state at a login or a resume, in monotonic time. Null if the WebSocket
    /// has been disconnected since.
    std::optional<TimeSpan> gameStateTime;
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
    void ApplyConfig();
    void TrackCallsInFlight();
    static void CreateStores();

    void InitializeMetrics();
    void OnAnalyticsReady();

    using ResumeCallback = RemoteSuccessCallback<Ref<LoginPacket>>;
    static void RequestState(ResumeCallback success, RemoteFailureCallback<> failure, bool retry = false);
    void ExecuteResumeConnection();
    void OnConnectionResumed(const Ref<LoginPacket>& packet);
    Routine RequestStateWhileNeeded();
    void OnCatchUpFailed(const Value& data, const std::string& message);
    void OnResumeFailed(const Value& data, const std::string& message);
    /// Call this when the game state has arrived after a request of this class. Applies the tables from the same
    /// answer, and requests data that the game state lacks, such as the messages.
    void FinishGameStateUpdate();
    static void ShowResumeNotice(const StartupNotice& notice);

    Ref<PelloryMetricsManager> metricsManager;
    Ref<CrashReportHelper> crashReportHelper;
    /// Whether the player is logged in. Stays true during a pause.
    bool hasSession = false;
    /// Whether the client is asking the server to resume the session. If the server refuses, this stays true until the
    /// game restarts.
    bool resumingConnection = false;
    /// If true, the client must request the game state again, because it may have missed changes.
    bool needsNewerState = false;
    ExponentialBackoff catchUpBackoff{5, 2, 40};
    Ref<RunningRoutine> catchUpRoutine;
};

} // namespace Pellory
