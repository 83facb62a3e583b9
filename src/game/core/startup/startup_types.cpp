/*
 * Adds the types used at startup to the type registry, together with the click and trigger
 * handlers that can be found by name.
 */
#include "game/core/startup/startup_types.h"

#include "engine/data/type_registry.h"
#include "game/core/model/discord_setting.h"
#include "game/core/startup/login_controller.h"
#include "game/core/startup/narrative_intro_controller.h"
#include "game/core/startup/notice_controller.h"
#include "game/core/startup/splash_controller.h"
#include "net/device_id_controllers.h"

namespace Pellory {

void RegisterStartupTypes(TypeRegistry& registry) {
    registry.Add<AppSetIdController>().Add<PlayInstallReferrerController>();
    registry.Add<DiscordSetting>().Add<NarrativeIntroController>();
    // Each handler is registered as a string with a member pointer. The compiler checks only the
    // pointer, so after renaming a method, make sure that the string still matches the name by
    // which it is looked up.
    registry.Add<SplashController>().Method("OnDiscordClicked", &SplashController::OnDiscordClicked);
    registry.Add<LoginController>()
        .Method("OnNewUserPlayClicked", &LoginController::OnNewUserPlayClicked)
        .Method("OnNewUserSignInClicked", &LoginController::OnNewUserSignInClicked);
    registry.Add<NoticeController>()
        .Method("OnActionTriggered", &NoticeController::OnActionTriggered)
        .Method("OnDismissTriggered", &NoticeController::OnDismissTriggered);
}

} // namespace Pellory
