#pragma once

#include "foundation/singletons/singleton_behaviour.h"
#include "net/client_information_provider.h"
#include "net/exponential_backoff.h"
#include "observation/aggregated_transactional.h"
#include "runtime/event.h"

namespace Nuvo {

class FeedbackAPI;
class ObserverController;
class RemoteClient;
struct RemoteClientConfiguration;

/// The game's only application object. It owns the remote client, creates the base stores, and connects the WebSocket
/// to the server. It survives loading another scene, but not a restart of the game within its process.
class BaseApplication : public SingletonBehaviour<BaseApplication>, public IClientInformationProvider {
public:
    BaseApplication();
    ~BaseApplication() override;

    virtual Ref<RemoteClientConfiguration> ServerConfiguration() const = 0;

    bool HasRemoteClient() const { return static_cast<bool>(remoteClient); }
    /// This and the next two functions throw `NullReferenceError` until `PreInitialize` has created the objects.
    RemoteClient& GetRemoteClient() const;
    FeedbackAPI& GetFeedbackAPI() const;
    ObserverController& GetObserverController() const;

    std::optional<std::string> AccessToken() const override;
    std::string BundleId() const override { return GetBundleIdentifier(); }
    int ChannelId() const override;
    std::string ClientId() const override { return GetBundleIdentifier(); }
    std::string Locale() const override;
    std::string PackageName() const override;
    std::string Version() const override;
    std::string ClientVersion() const override { return Version(); }
    virtual std::vector<std::string> GetNonLatinLanguageSubCodes() const { return {}; }

    /// True after the login. When the application pauses, this becomes false until `BaseApplication::OnResume` has run.
    bool LoginCompleted() const { return loginCompleted; }
    bool Pausing() const { return isPausedOrResuming; }
    bool Quitting() const { return quitting; }

    virtual void OnLogin() { loginCompleted = true; }
    virtual void OnPause();
    virtual void OnResume();
    virtual void OnQuit();
    /// Shuts this object down when the application quits or the game restarts within its process. Doesn't clear the
    /// other singletons, but calls their `PreSingletonInstanceClear`.
    virtual void Clean();

    /// Delays the notifications of the stores until the next `OnUpdate`.
    void BeginGlobalFrameTransaction();

    virtual void StartSubscription();
    virtual void StopSubscription(bool mayReconnect);
    /// Opens the subscription connection again. If it is already open, this does nothing unless `force` is set.
    virtual void RestartSubscription(bool force = false);
    virtual void OnSubscriptionConnected();
    virtual void OnSubscriptionDisconnecting() {}
    virtual void OnSubscriptionDisconnected();

    static void ApplicationLoadScene(int index, LoadSceneMode mode) { SceneManager::LoadScene(index, mode); }
    static void ApplicationLoadScene(const std::string& name, LoadSceneMode mode) {
        SceneManager::LoadScene(name, mode);
    }

    /// This and the next two events are invoked when the engine pauses, resumes or quits the application.
    Event<> OnApplicationPaused;
    Event<> OnApplicationResumed;
    Event<> OnApplicationQuitEvent;
    /// `OnDidOnPause` is invoked at the end of `OnPause`, and `OnDidOnResume` at the end of `OnResume`. A game may
    /// delay `OnDidOnResume` until the server has answered.
    Event<> OnDidOnPause;
    Event<> OnDidOnResume;

    /// Begins and commits the transactions of all stores together.
    AggregatedTransactional globalFrameTx;

protected:
    virtual std::string GetBundleIdentifier() const;

    /// Runs when this object is created.
    virtual void PreInitialize();
    /// Runs one frame after `PreInitialize`.
    virtual void Initialize() {}

    /// This and the next three functions create the base stores. They return nothing, because a store registers itself
    /// when it is constructed.
    virtual void InstantiatePreferenceStore();
    virtual void InstantiateAuthStore();
    virtual void InstantiateUserStore();
    virtual void InstantiateAllyStore();

    virtual Ref<RemoteClient> CreateHttpClient() { return CreateClient(/*secure=*/false); }
    virtual Ref<RemoteClient> CreateHttpsClient() { return CreateClient(/*secure=*/true); }
    virtual Ref<ObserverController> CreateObserverController();

    void OnCreate() override;
    void OnUpdate() override;
    void OnPauseChanged(bool paused) override;
    void OnApplicationQuit() override;
    void DropReferences() override;

    bool loginCompleted = false;
    bool isPausedOrResuming = false;

private:
    Routine InitializeNextFrame();
    Ref<RemoteClient> CreateClient(bool secure);
    void LogErrorIfCoroutineRunnerIsMissing(std::string_view step) const;
    void Connect();
    void OnReconnectDue() { RestartSubscription(); }

    ExponentialBackoff subscriptionReconnectBackoff{/*baseValue=*/8, /*multiplier=*/2, /*max=*/100};
    Ref<RemoteClient> remoteClient;
    Ref<FeedbackAPI> feedbackAPI;
    Ref<ObserverController> observerController;
    bool applicationPaused = false;
    bool isInGlobalTx = false;
    bool quitting = false;
};

} // namespace Nuvo
