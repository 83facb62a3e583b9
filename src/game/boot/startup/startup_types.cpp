/*
 * Registers the components of the startup screens with the type registry, together with those of
 * their handlers that data can refer to by name.
 */
#include "game/boot/startup/startup_types.h"

#include "engine/data/type_registry.h"
#include "game/boot/startup/login_controller.h"
#include "game/boot/startup/narrative_intro_controller.h"
#include "game/boot/startup/notice_controller.h"
#include "game/boot/startup/splash_controller.h"
#include "game/core/records/discord_setting.h"
#include "net/device_id_controllers.h"

namespace Pellory {

void RegisterStartupTypes(TypeRegistry& registry) {
    registry.Add<AppSetIdController>().Add<PlayInstallReferrerController>();
    registry.Add<DiscordSetting>().Add<NarrativeIntroController>();
    // `Method` applies to the type added just before it in the chain. The string is the name that
    // data uses, so it must stay the same if the C++ method is renamed.
    registry.Add<SplashController>().Method("OnDiscordClicked", &SplashController::OnDiscordClicked);
    registry.Add<LoginController>()
        .Method("OnNewUserPlayClicked", &LoginController::OnNewUserPlayClicked)
        .Method("OnNewUserSignInClicked", &LoginController::OnNewUserSignInClicked);
    registry.Add<NoticeController>()
        .Method("OnActionTriggered", &NoticeController::OnActionTriggered)
        .Method("OnDismissTriggered", &NoticeController::OnDismissTriggered);
}

} // namespace Pellory
