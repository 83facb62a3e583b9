/*
 * Registers the home's types by calling one function for the scene and one for the interface, then
 * adds the agents, the flat figure, the facing direction and the two badge data sources itself,
 * all on the same registry.
 */
#include "game/home/home_types.h"

#include "engine/data/type_registry.h"
#include "game/common/characters/flat_figure.h"
#include "game/common/characters/interior_character_facing_direction.h"
#include "game/home/scene/agents/home_agent_manager.h"
#include "game/home/scene/home_scene_types.h"
#include "game/home/ui/home_badges.h"
#include "game/home/ui/home_ui_types.h"

namespace Pellory {

void RegisterHomeTypes(TypeRegistry& registry) {
    RegisterHomeSceneTypes(registry);
    RegisterHomeUiTypes(registry);
    registry.Add<HomeAgentManager>()
        .Add<HomeCharacterAgent>()
        .Add<FlatFigure>()
        .Add<InteriorCharacterFacingDirection>();
    registry.Add<ConstructionTimerMenuButtonBadgeDataSource>().Add<UpgradableRoomBadgeDataSource>();
}

} // namespace Pellory
