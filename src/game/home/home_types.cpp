#include "game/home/home_types.h"

#include "engine/data/type_registry.h"
#include "game/home/scene/home_scene_types.h"
#include "game/home/ui/home_badges.h"
#include "game/home/ui/home_ui_types.h"

namespace Pellory {

void RegisterHomeTypes(TypeRegistry& registry) {
    RegisterHomeSceneTypes(registry);
    RegisterHomeUiTypes(registry);
    registry.Add<ConstructionTimerMenuButtonBadgeDataSource>().Add<UpgradableRoomBadgeDataSource>();
}

} // namespace Pellory
