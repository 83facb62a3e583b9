/*
 * Registers the core's types in one function: configuration, push notifications, help, account
 * linking, cheats, audio, polls, loading, scenes and vignettes. A few controllers also register
 * methods under a text name, next to the type itself. The types of the startup code come from a
 * function of their own, which gets the same registry.
 */
#include "game/core/core_types.h"

#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_controller.h"
#include "engine/data/type_registry.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/audio/background_audio_state_controller.h"
#include "game/core/cheats/core_cheat_provider.h"
#include "game/core/help/helpshift_badge_data_source.h"
#include "game/core/help/helpshift_manager.h"
#include "game/core/help/helpshift_push_notification_event_hook.h"
#include "game/core/internet_connection_controller.h"
#include "game/core/linking/apple_login_controller.h"
#include "game/core/linking/link_display_setting.h"
#include "game/core/linking/nuvo_id_populator.h"
#include "game/core/loading/loading_controller.h"
#include "game/core/loading/loading_display_setting.h"
#include "game/core/loading/simulated_progress_setting.h"
#include "game/core/model/pellory_config.h"
#include "game/core/notifications/nudge_notification_producer.h"
#include "game/core/notifications/pellory_push_notification_controller.h"
#include "game/core/pellory_application.h"
#include "game/core/polls/poll_controller.h"
#include "game/core/polls/subscription_controller.h"
#include "game/core/scene/base_camera_input_controller.h"
#include "game/core/scene/persistent_reference_singleton.h"
#include "game/core/scene/persistent_scene_controller.h"
#include "game/core/scene/scene_transition_controller.h"
#include "game/core/scene/ui_testing_scene_controller.h"
#include "game/core/split_tests/split_test_asset_manager.h"
#include "game/core/startup/startup_types.h"
#include "game/core/vignette/vignette_controller.h"
#include "game/core/vignette/vignette_overlay.h"

namespace Pellory {

// Some types, such as ArtifactCheatProvider and UIHitbox, have no include that bears their name,
// so another of the headers above brings them in. An include that looks unused may therefore be
// needed here.
void RegisterCoreTypes(TypeRegistry& registry) {
    registry.Add<PelloryConfig>().Add<PelloryApplication>().Add<InternetConnectionController>();
    registry.Add<AchievementConfigAsset>().Add<AchievementController>().Add<NudgeNotificationProducer>();
    registry.Add<PelloryPushNotificationController>().Add<HelpshiftPushNotificationEventHook>();
    registry.Add<HelpshiftManager>().Add<HelpshiftBadgeDataSource>();
    registry.Add<LinkDisplaySetting>().Add<NuvoIdPopulator>();
    // The text is the name by which the registry knows the method, and the pointer is what it
    // stands for. The compiler checks only the pointer. If the C++ function is renamed, the text
    // must stay as it is for as long as data uses it.
    registry.Add<AppleLoginController>()
        .Method("AttemptLink", &AppleLoginController::AttemptLink)
        .Method("AppleLogin", &AppleLoginController::AppleLogin);
    registry.Add<SplitTestAddressableConfig>();
    registry.Add<CoreCheatProvider>().Add<ArtifactCheatProvider>();
    registry.Add<AudioController>().Add<BackgroundAudioController>().Add<BackgroundAudioStateController>();
    registry.Add<PollController>().Add<SubscriptionController>();
    // A new startup type belongs in this function rather than in the list here.
    RegisterStartupTypes(registry);
    registry.Add<LoadingDisplaySetting>().Add<SimulatedProgressSetting>().Add<SceneTransitionController>();
    // Only the method named here is registered with the controller; its other methods can't be
    // found by name through this entry.
    registry.Add<LoadingController>().Method("OnDiscordClicked", &LoadingController::OnDiscordClicked);
    registry.Add<PersistentSceneController>().Method("SetUICameraRenderType",
                                                     &PersistentSceneController::SetUICameraRenderType);
    registry.Add<BaseCameraInputController>();
    registry.Add<PersistentReferenceSingleton>().Add<UIHitbox>();
    registry.Add<UITestingSceneController>();
    registry.Add<VignetteController>().Add<VignetteOverlay>();
}

} // namespace Pellory
