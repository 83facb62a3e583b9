/*
 * Adds the core's components, settings and cheat providers to the caller's registry in one pass.
 * Types without callable methods are chained with Add, while a type that data may call into is
 * followed by a Method entry, which pairs a name with a member pointer. The start-up types come
 * from RegisterStartupTypes, which receives the same registry. No state is kept between calls.
 */
#include "game/boot/core_types.h"

#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_controller.h"
#include "engine/data/type_registry.h"
#include "game/account/model/helpshift_badge_data_source.h"
#include "game/account/model/helpshift_manager.h"
#include "game/account/model/helpshift_push_notification_event_hook.h"
#include "game/account/ui/apple_login_controller.h"
#include "game/account/ui/link_display_setting.h"
#include "game/account/ui/nuvo_id_populator.h"
#include "game/boot/background_audio_state_controller.h"
#include "game/boot/internet_connection_controller.h"
#include "game/boot/nudge_notification_producer.h"
#include "game/boot/pellory_application.h"
#include "game/boot/pellory_push_notification_controller.h"
#include "game/boot/persistent_scene_controller.h"
#include "game/boot/polls/poll_controller.h"
#include "game/boot/polls/subscription_controller.h"
#include "game/boot/samples/ui_testing_scene_controller.h"
#include "game/boot/startup/startup_types.h"
#include "game/common/cheats/core_cheat_provider.h"
#include "game/common/scenes/base_camera_input_controller.h"
#include "game/common/scenes/loading_controller.h"
#include "game/common/scenes/loading_display_setting.h"
#include "game/common/scenes/persistent_reference_singleton.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/common/scenes/simulated_progress_setting.h"
#include "game/common/scenes/vignette_controller.h"
#include "game/common/scenes/vignette_overlay.h"
#include "game/core/audio/audio_controller.h"
#include "game/core/records/pellory_config.h"
#include "game/core/split_tests/split_test_asset_manager.h"

namespace Pellory {

void RegisterCoreTypes(TypeRegistry& registry) {
    registry.Add<PelloryConfig>().Add<PelloryApplication>().Add<InternetConnectionController>();
    registry.Add<AchievementConfigAsset>().Add<AchievementController>().Add<NudgeNotificationProducer>();
    registry.Add<PelloryPushNotificationController>().Add<HelpshiftPushNotificationEventHook>();
    registry.Add<HelpshiftManager>().Add<HelpshiftBadgeDataSource>();
    registry.Add<LinkDisplaySetting>().Add<NuvoIdPopulator>();
    // Both Method calls belong to the Add before them. Another Add placed between them would
    // separate AppleLogin from its class, so new types need to go before or after this statement.
    // The names are plain text that the compiler doesn't compare with the member pointers beside
    // them.
    registry.Add<AppleLoginController>()
        .Method("AttemptLink", &AppleLoginController::AttemptLink)
        .Method("AppleLogin", &AppleLoginController::AppleLogin);
    registry.Add<SplitTestAddressableConfig>();
    registry.Add<CoreCheatProvider>().Add<ArtifactCheatProvider>();
    registry.Add<AudioController>().Add<BackgroundAudioController>().Add<BackgroundAudioStateController>();
    registry.Add<PollController>().Add<SubscriptionController>();
    // Start-up types are added by their own function, so a new start-up screen is registered there
    // and needs no line here.
    RegisterStartupTypes(registry);
    registry.Add<LoadingDisplaySetting>().Add<SimulatedProgressSetting>().Add<SceneTransitionController>();
    // This entry takes the button name from LoadingController itself. A handler of the same name
    // in another class needs its own Method entry, since an entry holds a pointer to a member of
    // one class.
    registry.Add<LoadingController>().Method("OnDiscordClicked", &LoadingController::OnDiscordClicked);
    registry.Add<PersistentSceneController>().Method("SetUICameraRenderType",
                                                     &PersistentSceneController::SetUICameraRenderType);
    registry.Add<BaseCameraInputController>();
    registry.Add<PersistentReferenceSingleton>().Add<UIHitbox>();
    registry.Add<UITestingSceneController>();
    registry.Add<VignetteController>().Add<VignetteOverlay>();
}

} // namespace Pellory
