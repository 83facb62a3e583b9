/*
 * Fills a type registry with the start-up, sample and long-lived components, so that they can be
 * looked up by name. RegisterBootTypes is the entry point: it adds the long-lived types itself and
 * then hands the same registry to two local helpers. Nothing is created or kept here except the
 * entries in the caller's registry.
 */
#include "game/boot/boot_registration.h"

#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_controller.h"
#include "engine/data/type_registry.h"
#include "game/boot/internet_connection_controller.h"
#include "game/boot/nudge_notification_producer.h"
#include "game/boot/pellory_application.h"
#include "game/boot/pellory_push_notification_controller.h"
#include "game/boot/persistent_scene_controller.h"
#include "game/boot/polls/poll_controller.h"
#include "game/boot/polls/subscription_controller.h"
#include "game/boot/samples/samples.h"
#include "game/boot/samples/ui_testing_scene_controller.h"
#include "game/boot/startup/login_controller.h"
#include "game/boot/startup/narrative_intro_controller.h"
#include "game/boot/startup/notice_controller.h"
#include "game/boot/startup/secrets_gate.h"
#include "game/boot/startup/splash_controller.h"
#include "game/common/scenes/background_audio_state_controller.h"
#include "net/device_id_controllers.h"

namespace Pellory {
namespace {

// The unnamed namespace keeps this helper and the next one local, so their names don't clash with
// functions of the same name that other sources declare, such as the RegisterStartupTypes that
// RegisterCoreTypes calls.
void RegisterStartupTypes(TypeRegistry& registry) {
    registry.Add<AppSetIdController>().Add<PlayInstallReferrerController>().Add<NarrativeIntroController>();
    registry.Add<SecretsGate>();
    // The compiler checks the member pointer but not the string. If the method is renamed, the
    // string can stay as it is, and data that uses the old name still finds it.
    registry.Add<SplashController>().Method("OnDiscordClicked", &SplashController::OnDiscordClicked);
    registry.Add<LoginController>()
        .Method("OnNewUserPlayClicked", &LoginController::OnNewUserPlayClicked)
        .Method("OnNewUserSignInClicked", &LoginController::OnNewUserSignInClicked);
    registry.Add<NoticeController>()
        .Method("OnActionTriggered", &NoticeController::OnActionTriggered)
        .Method("OnDismissTriggered", &NoticeController::OnDismissTriggered);
}

void RegisterSampleTypes(TypeRegistry& registry) {
    registry.Add<LoadAddressableController>().Add<FollowTester>().Add<UITestingSceneController>();
    registry.Add<InputBlockerTestViewPopulator>().Add<NestedWidgetPopulator>();
    registry.Add<RewardTestController>().Method("ShowRewards", &RewardTestController::ShowRewards);
}

} // namespace

// A component with callable methods gets a statement of its own, because Method has to follow the
// Add of the class it belongs to.
void RegisterBootTypes(TypeRegistry& registry) {
    registry.Add<PelloryApplication>().Add<InternetConnectionController>().Add<BackgroundAudioStateController>();
    registry.Add<AchievementConfigAsset>().Add<AchievementController>();
    registry.Add<NudgeNotificationProducer>().Add<PelloryPushNotificationController>();
    registry.Add<PollController>().Add<SubscriptionController>();
    registry.Add<PersistentSceneController>().Method("SetUICameraRenderType",
                                                     &PersistentSceneController::SetUICameraRenderType);
    RegisterStartupTypes(registry);
    RegisterSampleTypes(registry);
}

} // namespace Pellory
