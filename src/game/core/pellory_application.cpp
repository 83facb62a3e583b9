/*
 * Runs the game's life cycle on top of BaseApplication: setup, login, the back key, the
 * connection's state and the exit. PreInitialize publishes the configuration, hooks into remote
 * calls, creates the stores and only then starts what depends on them. Later events reach the
 * stores through their static instances, so they rely on that setup being done.
 */
#include "game/core/pellory_application.h"

#include "app/launch_settings.h"
#include "engine/frame/frame_loop.h"
#include "engine/input/event_system.h"
#include "foundation/logging/logging.h"
#include "game/core/api/api_status_manager.h"
#include "game/core/api/auth_api.h"
#include "game/core/model/pellory_config.h"
#include "game/core/pellory_game_state_observer.h"
#include "game/core/stores/auth_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/observer_store.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/research/requirements/research_from_attribute_utils.h"
#include "game/services/ui/confirmation_popup_controller.h"
#include "net/remote_client.h"
#include "platform/device/local_notifications.h"
#include "platform/storage/device_storage.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr int buildNumber = 1;

} // namespace

void PelloryApplication::Describe(Fields<PelloryApplication>& fields) {
    fields.Add("config", &PelloryApplication::config);
}

Ref<RemoteClientConfiguration> PelloryApplication::ServerConfiguration() const {
    return PelloryConfig::Instance().ServerConfiguration();
}

// With the version "2.5" and the build number 1, this gives "2.5.1".
std::string PelloryApplication::ClientVersion() const {
    return Format("{0}.{1}", Version(), buildNumber);
}

// Stays false until OnAnalyticsReady has set the app, even if the configuration enables metrics.
bool PelloryApplication::IsAnalyticsServiceEnabled() const {
    return analyticsApp && ServerConfiguration()->metricsEnabled;
}

// The order matters. The configuration is published before the base class runs, so that the base
// class already finds the chosen one. The call hooks are in place before any store from
// CreateStores can begin a call. The listener for the tech tree is added before the store's
// Initialize, so that it also hears an update raised in there.
void PelloryApplication::PreInitialize() {
    PublishConfig();
    BaseApplication::PreInitialize();
    TrackCallsInFlight();
    CreateStores();
    TechTreeStore::Instance().OnTechTreeUpdated.Add(&ResearchFromAttributeUtils::PopulateAttributeRequirement);
    New<ObserverStore>();
    TechTreeStore::Instance().Initialize();
    AuthAPI::Initialize();
    OnApplicationPaused.Add([] { LocalNotifications::Current().OnFocusLost(); });
    // TODO(RewardedVideoController): an ad mutes the audio when it is shown, and unmutes it when dismissed.
}

// The launch settings win over the configuration from the data, because they are applied second.
// They replace only the server part, in whichever instance is current by then.
void PelloryApplication::PublishConfig() {
    if (config)
        PelloryConfig::SetInstance(config);
    if (LaunchSettings::serverConfiguration)
        PelloryConfig::Instance().SetServerConfiguration(LaunchSettings::serverConfiguration);
}

// Both hooks must use the same status object, so that the end of a call is counted where its start
// was.
void PelloryApplication::TrackCallsInFlight() {
    const Ref<APIStatusManager> status = New<APIStatusManager>();
    GetRemoteClient().AddRemoteCallPrehook({status, &APIStatusManager::RegisterOnGoingCall});
    GetRemoteClient().AddRemoteCallPosthook({status, &APIStatusManager::UnregisterOnGoingCall});
}

// This and the next two functions override steps of the base class, which chooses when they run.
// That is why CreateStores doesn't make these stores.
void PelloryApplication::InstantiatePreferenceStore() {
    New<PreferenceStore>();
}

void PelloryApplication::InstantiateAuthStore() {
    New<AuthStore>();
}

void PelloryApplication::InstantiateUserStore() {
    New<UserStore>();
}

void PelloryApplication::OnLogin() {
    BaseApplication::OnLogin();
    GetObserverController().AddObserver(New<PelloryGameStateObserver>());
    GetRemoteClient().SetRequestFlowManagerEnabled(ConfigStore::Config().requestControlFlowEnabled);
    // TODO(RewardedVideoController): initialise it with the user's id and the callback for ad revenue.

    // TODO(HelpshiftManager): initialise it with the user's id.
}

void PelloryApplication::OnUpdate() {
    BaseApplication::OnUpdate();
    if (EventSystem::WasBackPressed())
        OnBackPressed();
}

// One press does one thing. If it dismisses a view, it is used up, and only a press that finds
// nothing to dismiss asks whether to leave. Without a view manager the press does nothing.
void PelloryApplication::OnBackPressed() {
    // The first scene may have neither yet.
    if (ViewManager* views = ViewManager::TryInstance(); !views || views->DismissTopViewInTopLayer())
        return;
    if (const ConfirmationPopupController* confirmations = ConfirmationPopupController::TryInstance())
        confirmations->Show(LocalizedString("Leave Game?"), LocalizedString("Your neighbours will be missing you."),
                            {this, &PelloryApplication::QuitApplicationAndroid}, LocalizedString("Continue"),
                            LocalizedString("Cancel"));
}

// The preferences are saved and the notifications scheduled before Clean takes the application
// down. The request to quit comes last, so that the steps above are finished by then.
void PelloryApplication::QuitApplicationAndroid() {
    DeviceStorage::Save();
    Logging::Log("Quitting: saved the preferences");
    // TODO(AttributionService): end its session, and log that.
    LocalNotifications::Current().OnFocusLost();
    Logging::Log("Quitting: scheduled the local notifications");
    Clean();
    Logging::Log("Quitting: cleaned the application");
    FrameLoop::RequestQuit();
}

void PelloryApplication::OnSubscriptionConnected() {
    BaseApplication::OnSubscriptionConnected();
    ConnectivityStore::Instance().UpdateSubscriptionConnectivity(true);
}

void PelloryApplication::OnSubscriptionDisconnected() {
    // The connection can drop while there is no store, so a missing one is skipped. The base class
    // hears of it either way.
    if (ConnectivityStore* connectivity = ConnectivityStore::TryInstance())
        connectivity->UpdateSubscriptionConnectivity(false);
    BaseApplication::OnSubscriptionDisconnected();
}

} // namespace Pellory
