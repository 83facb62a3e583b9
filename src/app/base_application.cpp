#include "app/base_application.h"

#include "app/feedback_api.h"
#include "app/stores/base_ally_store.h"
#include "app/stores/base_auth_store.h"
#include "app/stores/base_preference_store.h"
#include "app/stores/base_user_store.h"
#include "engine/frame/scheduler.h"
#include "foundation/logging/logging.h"
#include "foundation/routines/coroutine_runner.h"
#include "net/http_socket_remote_client.h"
#include "observation/observer_controller.h"
#include "platform/build_info.h"
#include "platform/runtime_platform.h"

namespace Nuvo {
namespace {

constexpr int androidChannelId = 16;
constexpr int otherChannelId = 12;
constexpr int startUpTimeoutSeconds = 5;

/// Invokes the event. If an observer throws an error, logs it with `failureMessage`. The messages call both resume
/// events "OnApplicationDidResume".
void RaiseAndLogErrors(const Event<>& event, std::string_view failureMessage) {
    try {
        event.Invoke();
    } catch (const std::exception& error) {
        Logging::LogException(error, failureMessage, error, StackTraceOf(error));
    }
}

} // namespace

BaseApplication::BaseApplication() = default;
BaseApplication::~BaseApplication() = default;

RemoteClient& BaseApplication::GetRemoteClient() const {
    return *remoteClient;
}

FeedbackAPI& BaseApplication::GetFeedbackAPI() const {
    return *feedbackAPI;
}

ObserverController& BaseApplication::GetObserverController() const {
    return *observerController;
}

std::optional<std::string> BaseApplication::AccessToken() const {
    const BaseAuthStore* store = BaseAuthStore::TryInstance();
    return store ? store->accessToken : std::nullopt;
}

int BaseApplication::ChannelId() const {
    return CurrentPlatform() == RuntimePlatform::Android ? androidChannelId : otherChannelId;
}

std::string BaseApplication::Locale() const {
    const BasePreferenceStore* store = BasePreferenceStore::TryInstance();
    return store ? store->Locale().value_or("") : "";
}

std::string BaseApplication::PackageName() const {
    return Split(ClientId(), ".").back();
}

std::string BaseApplication::Version() const {
    return ApplicationVersion();
}

std::string BaseApplication::GetBundleIdentifier() const {
    return ApplicationIdentifier();
}

void BaseApplication::OnCreate() {
    const std::string logPrefix = Logging::GetLogPrefix(this);
    Logging::Log("{0}: Creation started", logPrefix);
    if (const BaseApplication* existing = TryInstance(); existing && existing != this) {
        Node().Destroy();
    } else {
        SetInstance(this);
        PreInitialize();
        // `SurviveSceneLoads` also runs `OnCreate` of the components below this node. They need the stores, so
        // `PreInitialize` must run first.
        Node().SurviveSceneLoads();
        StartRoutine(InitializeNextFrame());
    }
    Logging::Log("{0}: Creation finished", logPrefix);
}

Routine BaseApplication::InitializeNextFrame() {
    co_await NextFrame();
    Initialize();
}

void BaseApplication::PreInitialize() {
    LogErrorIfCoroutineRunnerIsMissing("start-up");
    remoteClient = CreateHttpsClient();
    feedbackAPI = New<FeedbackAPI>(remoteClient);
    // A derived application can override the next four functions, to create stores of its own classes.
    InstantiatePreferenceStore();
    InstantiateAuthStore();
    InstantiateUserStore();
    InstantiateAllyStore();
    observerController = CreateObserverController();
    observerController->StartObservation();
}

void BaseApplication::LogErrorIfCoroutineRunnerIsMissing(std::string_view step) const {
    if (!CoroutineRunner::TryInstance())
        Logging::LogError("{0}: The routine host was missing at {1}", Logging::GetLogPrefix(this), step);
}

void BaseApplication::InstantiatePreferenceStore() {
    New<BasePreferenceStore>();
}

void BaseApplication::InstantiateAuthStore() {
    New<BaseAuthStore>();
}

void BaseApplication::InstantiateUserStore() {
    New<BaseUserStore>();
}

void BaseApplication::InstantiateAllyStore() {
    New<BaseAllyStore>();
}

Ref<RemoteClient> BaseApplication::CreateClient(bool secure) {
    return New<HttpSocketRemoteClient>(ServerConfiguration(), this,
                                       RemoteClientOptions{.secure = secure, .timeout = startUpTimeoutSeconds});
}

Ref<ObserverController> BaseApplication::CreateObserverController() {
    return New<ObserverController>();
}

void BaseApplication::BeginGlobalFrameTransaction() {
    if (!isInGlobalTx)
        isInGlobalTx = globalFrameTx.BeginTransaction();
}

void BaseApplication::OnUpdate() {
    // If an answer or a push has opened the transaction, ends it. The observers of the stores are then notified of the
    // changes.
    if (isInGlobalTx) {
        globalFrameTx.CommitTransaction();
        isInGlobalTx = false;
    }
    if (remoteClient) {
        remoteClient->ProcessResponseActions();
        remoteClient->SendReadyRequests();
    }
}

void BaseApplication::OnPauseChanged(bool paused) {
    const bool wasPaused = applicationPaused;
    applicationPaused = paused;
    // There is no client if this is a second application object. Such an object is about to be destroyed.
    if (wasPaused == paused || !remoteClient)
        return;
    if (paused) {
        OnPause();
        OnApplicationPaused.Invoke();
    } else {
        LogErrorIfCoroutineRunnerIsMissing(/*step=*/"a resume");
        OnResume();
        RaiseAndLogErrors(OnApplicationResumed, "Error triggering OnApplicationDidResume: {0}\n{1}");
    }
}

void BaseApplication::OnPause() {
    loginCompleted = false;
    isPausedOrResuming = true;
    StopSubscription(/*mayReconnect=*/false);
    OnDidOnPause.Invoke();
}

void BaseApplication::OnResume() {
    // `OnPause` has set this to false. The game only calls this function if the player has logged in.
    loginCompleted = true;
    isPausedOrResuming = false;
    Logging::Log("Start restarting subscription");
    RestartSubscription(/*force=*/true);
    Logging::Log("End restarting subscription");
    // Requests that wait for an identical one in progress can now be sent.
    Logging::Log("Start reset request flow");
    remoteClient->ResetRequestFlowManager();
    Logging::Log("End reset request flow");
    RaiseAndLogErrors(OnDidOnResume, "Error triggering OnApplicationDidResume {0}\n{1}");
}

void BaseApplication::OnApplicationQuit() {
    if (!remoteClient)
        return;
    OnApplicationQuitEvent.Invoke();
    OnQuit();
}

void BaseApplication::OnQuit() {
    quitting = true;
    // Disables the components, so that their `OnDisable` runs before `Clean`.
    for (const Handle<Component>& component : SceneManager::FindComponents<Component>()) {
        if (component)
            component->SetEnabled(false);
    }
    Clean();
}

void BaseApplication::Clean() {
    observerController->StopObservation();
    StopSubscription(/*mayReconnect=*/false);
    SingletonUtility::PreSingletonInstancesClearOnly();
    ClearSingletonInstance();
}

// Breaks a reference cycle: this object owns the client, and the client owns its unfinished calls. The callbacks of
// these calls may own this object.
void BaseApplication::DropReferences() {
    if (remoteClient)
        remoteClient->Clean();
    remoteClient = nullptr;
    feedbackAPI = nullptr;
    observerController = nullptr;
    SingletonBehaviour::DropReferences();
}

void BaseApplication::Connect() {
    remoteClient->Connect({this, &BaseApplication::OnSubscriptionConnected},
                          {this, &BaseApplication::OnSubscriptionDisconnected});
}

void BaseApplication::StartSubscription() {
    Logging::Log("Starting skiffline connection...");
    Connect();
}

void BaseApplication::StopSubscription(bool mayReconnect) {
    Logging::Log("Stopping skiffline connection (reconnect={0})...", mayReconnect);
    if (!mayReconnect)
        Scheduler::Cancel({this, &BaseApplication::OnReconnectDue});
    OnSubscriptionDisconnecting();
    remoteClient->Disconnect(mayReconnect);
}

void BaseApplication::RestartSubscription(bool force) {
    Scheduler::Cancel({this, &BaseApplication::OnReconnectDue});
    if (force) {
        // This only closes the old connection, and doesn't forbid a new one. `Connect` below opens it.
        Logging::Log("Start disconnect with reconnect true");
        remoteClient->Disconnect(/*mayReconnect=*/true);
        Logging::Log("End disconnect with reconnect true");
        subscriptionReconnectBackoff.Reset();
    } else if (remoteClient->IsSubscribing()) {
        return;
    }
    // "Skiffline" is another name for the WebSocket.
    Logging::Log("Restarting skiffline connection...");
    Connect();
    Logging::Log("End restarting skiffline connection");
}

void BaseApplication::OnSubscriptionConnected() {
    Logging::Log("Skiffline connection established.");
    subscriptionReconnectBackoff.Reset();
}

void BaseApplication::OnSubscriptionDisconnected() {
    if (!remoteClient->Reconnecting())
        return;
    Scheduler::After(subscriptionReconnectBackoff.Current(), {this, &BaseApplication::OnReconnectDue});
    subscriptionReconnectBackoff.MoveNext();
}

} // namespace Nuvo
