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

/// The one application object. It owns the remote client, makes the base stores, commits each frame's
/// answers to the stores' observers, and keeps the subscription up. It survives scene loads but not a restart.
class BaseApplication : public SingletonBehaviour<BaseApplication>, public IClientInformationProvider {
public:
    BaseApplication();
    ~BaseApplication() override;

    virtual Ref<RemoteClientConfiguration> ServerConfiguration() const = 0;

    bool HasRemoteClient() const { return static_cast<bool>(remoteClient); }
    /// These throw `NullReferenceError` before `PreInitialize` has made them.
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

    /// False again during a pause.
    bool LoginCompleted() const { return loginCompleted; }
    bool Pausing() const { return pausing; }
    bool Quitting() const { return quitting; }

    virtual void OnLogin() { loginCompleted = true; }
    virtual void OnPause();
    virtual void OnResume();
    virtual void OnQuit();
    /// Ends this object, for a restart or a quit. The other singletons only hear their pre-clear hook.
    virtual void Clean();

    /// Holds back the stores' notifications until the next frame step.
    void BeginGlobalFrameTransaction();

    virtual void StartSubscription();
    virtual void StopSubscription(bool reconnect);
    /// Unless forced, an open connection is left alone.
    virtual void RestartSubscription(bool force = false);
    virtual void OnSubscriptionConnected();
    virtual void OnSubscriptionDisconnecting() {}
    virtual void OnSubscriptionDisconnected();

    static void ApplicationLoadScene(int index, LoadSceneMode mode) { SceneManager::LoadScene(index, mode); }
    static void ApplicationLoadScene(const std::string& name, LoadSceneMode mode) {
        SceneManager::LoadScene(name, mode);
    }

    /// The engine's notices.
    Event<> OnApplicationPaused;
    Event<> OnApplicationResumed;
    Event<> OnApplicationQuitEvent;
    /// The ends of `OnPause` and `OnResume`. A game may put off the second until the server has agreed.
    Event<> OnDidOnPause;
    Event<> OnDidOnResume;

    /// Every store's transaction is a member.
    AggregatedTransactional globalFrameTx;

protected:
    virtual std::string GetBundleIdentifier() const;

    /// At creation.
    virtual void PreInitialize();
    /// One frame later.
    virtual void Initialize() {}

    /// A store registers itself as it is constructed, so these return nothing.
    virtual void InstantiatePreferenceStore();
    virtual void InstantiateAuthStore();
    virtual void InstantiateUserStore();
    virtual void InstantiateAllyStore();

    virtual Ref<RemoteClient> CreateHttpClient() { return CreateClient(false); }
    virtual Ref<RemoteClient> CreateHttpsClient() { return CreateClient(true); }
    virtual Ref<ObserverController> CreateObserverController();

    void OnCreate() override;
    void OnUpdate() override;
    void OnPauseChanged(bool paused) override;
    void OnApplicationQuit() override;
    void DropReferences() override;

    bool loginCompleted = false;
    bool pausing = false;

private:
    Routine InitializeNextFrame();
    Ref<RemoteClient> CreateClient(bool secure);
    void CheckRoutineHost(std::string_view step) const;
    void Connect();
    void OnReconnectDue() { RestartSubscription(); }

    ExponentialBackoff subscriptionReconnectBackoff{8, 2, 100};
    Ref<RemoteClient> remoteClient;
    Ref<FeedbackAPI> feedbackAPI;
    Ref<ObserverController> observerController;
    bool applicationPaused = false;
    bool isInGlobalTx = false;
    bool quitting = false;
};

} // namespace Nuvo
