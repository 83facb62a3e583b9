#include "game/boot/pellory_application.h"

#include "app/launch_settings.h"
#include "engine/data/type_registry.h"
#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"
#include "engine/input/event_system.h"
#include "engine/scene/scene_manager.h"
#include "engine/sound/sound_engine.h"
#include "foundation/localization/localized_string.h"
#include "foundation/logging/logging.h"
#include "game/account/model/helpshift_manager.h"
#include "game/boot/pellory_game_state_observer.h"
#include "game/boot/startup/former_name.h"
#include "game/common/pellory_view_constants.h"
#include "game/common/player_facing_errors.h"
#include "game/common/toasts/pellory_toast_manager.h"
#include "game/common/ui/alert_popup_populator.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/core/api/api_status_manager.h"
#include "game/core/api/auth_api.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/audio/background_audio_controller.h"
#include "game/core/records/pellory_config.h"
#include "game/core/stores/auth_store.h"
#include "game/core/stores/config_store.h"
#include "game/core/stores/connectivity_store.h"
#include "game/core/stores/preference_store.h"
#include "game/core/stores/user_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/groups/model/ally_store.h"
#include "game/research/model/research_from_attribute_utils.h"
#include "game/store/model/video/rewarded_video_controller.h"
#include "game/store/ui/ui_rewarded_video_service.h"
#include "game/story/scene/conversation_overlay_controller.h"
#include "net/remote_client.h"
#include "platform/device/ad_service.h"
#include "platform/device/attribution_service.h"
#include "platform/device/local_notifications.h"
#include "platform/device/url_opener.h"
#include "platform/runtime_platform.h"
#include "platform/storage/device_storage.h"
#include "runtime/clock.h"
#include "ui/views/view_layer_pair_extension.h"
#include "ui/views/view_manager.h"

namespace Pellory {
namespace {

constexpr int buildNumber = 1;
constexpr int callTimeoutSeconds = 20;
/// If the WebSocket connects more than this number of seconds after the client has received the last game state, the
/// client may have missed pushes. It then requests the game state again.
constexpr double longestGapSeconds = 10;

const LocalizedString delayedCallText = "Your connection is slow, so your last action may take a while.";

/// Makes the call no longer count as under way, so that it doesn't block a screen. Runs when the first attempt of the
/// call has failed, and the client goes on repeating it.
void OnCallDelayed(const std::string& path, const RemoteParameters& data) {
    APIStatusManager::Instance().UnregisterOnGoingCall(path, data);
    if (PelloryToastManager* toasts = PelloryToastManager::TryInstance())
        toasts->ShowToastToPlayer(ToastType::Generic, delayedCallText);
}

void ReportNoBrowser() {
    MainThread::Post([] {
        ShowErrorMessageToPlayer(LocalizedString("The game couldn't open a web browser, so it can't show this page."));
    });
}

} // namespace

void PelloryApplication::Describe(Fields<PelloryApplication>& fields) {
    fields.Add("config", &PelloryApplication::config);
}

void PelloryApplication::ShowAlert(const std::string& title, const std::string& message, const std::string& buttonText,
                                   const Completion<>& closeAction) {
    if (!ViewManager::TryInstance())
        return;
    const ListRef args = AlertPopupPopulator::BuildArgs(title, message, buttonText, closeAction);
    ViewPresentorUtility::PresentView(
        ViewLayerPairExtension::ToViewParams(PelloryViewConstants::Instance().viewAlertPopup, args));
}

Ref<RemoteClientConfiguration> PelloryApplication::ServerConfiguration() const {
    return PelloryConfig::Instance().ServerConfiguration();
}

std::string PelloryApplication::ClientVersion() const {
    return Format("{0}.{1}", Version(), buildNumber);
}

bool PelloryApplication::IsAnalyticsServiceEnabled() const {
    return analyticsApp && ServerConfiguration()->metricsEnabled;
}

void PelloryApplication::PreInitialize() {
    ApplyConfig();
    BaseApplication::PreInitialize();
    TrackCallsInFlight();
    CreateStores();
    // When the tables have changed, this callback can update the index of the requirements that raise each attribute.
    TechTreeStore::Instance().OnTechTreeUpdated.Add(&ResearchFromAttributeUtils::PopulateAttributeRequirement);
    TechTreeStore::Instance().Initialize();
    AuthAPI::Initialize();
    const auto scheduleLocalNotifications = [] { LocalNotifications::Current().OnFocusLost(); };
    OnApplicationPaused.Add(scheduleLocalNotifications);
    UrlOpener::onNoBrowser = &ReportNoBrowser;
    UrlOpener::onNoPage = [] {
        ShowAlert(LocalizedString("Page Not Found"),
                  LocalizedString("This link doesn't work, because the game doesn't have this page."),
                  LocalizedString("Okay"));
    };
    if (RewardedVideoController* ads = RewardedVideoController::TryInstance()) {
        ads->onRewardedAdShowAction = &MuteAudio;
        ads->onRewardedAdDismissAction = &UnmuteAudio;
        // Unmutes the sound, in case a restart has interrupted a video that had muted it.
        UnmuteAudio();
    }
}

void PelloryApplication::Initialize() {
    BaseApplication::Initialize();
    GetRemoteClient().SetHttpTimeout(callTimeoutSeconds);
    GetRemoteClient().SetWebSocketTimeout(callTimeoutSeconds);
    FrameLoop::targetFrameRate = CurrentPlatform() == RuntimePlatform::Android ? 60 : 30;
    InitializeMetrics();

    if (AudioController* audio = AudioController::TryInstance())
        audio->SetInitialMasterVolume();
    if (BackgroundAudioController* music = BackgroundAudioController::TryInstance())
        music->StartBackgroundAudio(BackgroundState::LOADING);
}

void PelloryApplication::MuteAudio() {
    SoundEngine::SetMuted(true);
}

void PelloryApplication::UnmuteAudio() {
    SoundEngine::SetMuted(false);
}

void PelloryApplication::ApplyConfig() {
    if (config)
        PelloryConfig::SetInstance(config);
    if (LaunchSettings::serverConfiguration)
        PelloryConfig::Instance().SetServerConfiguration(LaunchSettings::serverConfiguration);
    DeviceStorage::UseDataOfServer(ServerConfiguration()->StorageName());
    RenameDataOfEarlierBuilds();
}

void PelloryApplication::TrackCallsInFlight() {
    const Ref<APIStatusManager> status = New<APIStatusManager>();
    GetRemoteClient().AddRemoteCallPrehook({status, &APIStatusManager::RegisterOnGoingCall});
    GetRemoteClient().AddRemoteCallPosthook({status, &APIStatusManager::UnregisterOnGoingCall});
    GetRemoteClient().SetDelayedCallCallback(&OnCallDelayed);
    // If an answer was lost, the client may not know what the call has changed.
    const auto onAnswerLost = [this](const std::string& path, const RemoteParameters&) {
        if (APIStatusManager::MayChangeState(path))
            CatchUp();
    };
    GetRemoteClient().SetLostAnswerCallback({this, onAnswerLost});
}

void PelloryApplication::InstantiatePreferenceStore() {
    New<PreferenceStore>();
}

void PelloryApplication::InstantiateAuthStore() {
    New<AuthStore>();
}

void PelloryApplication::InstantiateUserStore() {
    New<UserStore>();
}

void PelloryApplication::InstantiateAllyStore() {
    New<AllyStore>();
}

void PelloryApplication::OnLogin() {
    BaseApplication::OnLogin();
    hasSession = true;
    GetObserverController().AddObserver(New<PelloryGameStateObserver>());
    const bool identicalCallsWait = ConfigStore::Config().requestControlFlowEnabled;
    GetRemoteClient().SetRequestFlowManagerEnabled(identicalCallsWait);
    if (RewardedVideoController* ads = RewardedVideoController::TryInstance())
        ads->Initialize(ToText(UserStore::Instance().UserId()), &UIRewardedVideoService::ReceivedRewardedVideoRevenue);
    if (HelpshiftManager* helpDesk = HelpshiftManager::TryInstance())
        helpDesk->Initialize(UserStore::Instance().UserId());
}

void PelloryApplication::OnUpdate() {
    BaseApplication::OnUpdate();
    if (EventSystem::WasBackPressed())
        OnBackPressed();
}

void PelloryApplication::OnBackPressed() {
    // During a conversation or a video, the back key is ignored. Otherwise it would act on the views beneath them.
    if (SceneManager::FindComponent<ConversationOverlayController>() || AdService::Current().SecondsLeft() > 0)
        return;
    // In the first scene, the view manager and the confirmation dialog may not exist yet.
    ViewManager* views = ViewManager::TryInstance();
    if (!views)
        return;
    const bool hasClosedView = views->DismissTopViewInTopLayer();
    if (hasClosedView)
        return;
    if (const ConfirmationPopupController* confirmations = ConfirmationPopupController::TryInstance())
        confirmations->Show(LocalizedString("Leave Game?"), LocalizedString("Your neighbours will be missing you."),
                            {this, &PelloryApplication::QuitApplicationAndroid}, LocalizedString("Continue"),
                            LocalizedString("Cancel"), {.isDestructive = true});
}

void PelloryApplication::QuitApplicationAndroid() {
    DeviceStorage::Save();
    Logging::Log("Quitting: saved the preferences");
    AttributionService::Current().EndSession();
    Logging::Log("Quitting: ended the attribution session");
    LocalNotifications::Current().OnFocusLost();
    Logging::Log("Quitting: scheduled the local notifications");
    Clean();
    Logging::Log("Quitting: cleaned the application");
    FrameLoop::RequestQuit();
}

void PelloryApplication::RestartSubscription(bool force) {
    // The client joins the channels when `subscription` changes from false to true. So it must be false before the new
    // connection opens. The end of the old connection may be reported too late for this.
    if (force)
        ConnectivityStore::Instance().subscription.SetVal(false);
    BaseApplication::RestartSubscription(force);
}

void PelloryApplication::OnSubscriptionConnected() {
    BaseApplication::OnSubscriptionConnected();
    ConnectivityStore::Instance().UpdateSubscriptionConnectivity(true);
    // Requests the game state again, unless it has only just arrived. The client may have missed changes, because it
    // received no pushes until the WebSocket connected.
    const bool hasRecentState =
        gameStateTime && (Clock::Current().Monotonic() - *gameStateTime).TotalSeconds() <= longestGapSeconds;
    if (needsNewerState || !hasRecentState)
        CatchUp();
}

void PelloryApplication::OnSubscriptionDisconnected() {
    // While the WebSocket is disconnected, the client misses pushes.
    gameStateTime.reset();
    if (ConnectivityStore* connectivity = ConnectivityStore::TryInstance())
        connectivity->UpdateSubscriptionConnectivity(false);
    BaseApplication::OnSubscriptionDisconnected();
}

const Registration pelloryApplication([](TypeRegistry& types) { types.Add<PelloryApplication>(); });

} // namespace Pellory
