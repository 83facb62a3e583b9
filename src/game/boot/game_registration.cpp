/*
 * Passes the caller's registry to the UI layer, then adds the achievement and device id types
 * directly, and keeps no reference to it afterwards.
 */
#include "game/boot/game_registration.h"

#include "app/achievements/achievement_config_asset.h"
#include "app/achievements/achievement_controller.h"
#include "engine/data/type_registry.h"
#include "net/device_id_controllers.h"
#include "ui/ui_registration.h"

namespace Pellory {

void RegisterGameTypes(TypeRegistry& registry) {
    RegisterUiTypes(registry);
    registry.Add<AchievementConfigAsset>().Add<AchievementController>();
    registry.Add<AppSetIdController>().Add<PlayInstallReferrerController>();
}

} // namespace Pellory
