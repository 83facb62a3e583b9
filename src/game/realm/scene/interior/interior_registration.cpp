/*
 * Adds the types behind a building's interior to the registry that the caller passes in: the
 * configuration, the controllers, the characters' agents and the populators of the related UI. It
 * keeps no state of its own, and the entries exist only after the function has been called.
 */
#include "game/realm/scene/interior/interior_registration.h"

#include "engine/data/type_registry.h"
#include "game/realm/scene/interior/multi_site_interior_agent_manager.h"
#include "game/realm/scene/interior/multi_site_interior_config.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/scene/interior/multi_site_interior_march_agent.h"
#include "game/realm/scene/interior/multi_site_interior_pve_agent.h"
#include "game/realm/scene/interior/multi_site_interior_scene_controller.h"
#include "game/realm/ui/buildings/building_preview_populator.h"
#include "game/realm/ui/buildings/lobby_preview_populator.h"
#include "game/realm/ui/buildings/multi_site_interior_hud_populator.h"
#include "game/realm/ui/buildings/multi_site_interior_populator.h"
#include "game/realm/ui/buildings/multi_site_populator.h"
#include "game/realm/ui/buildings/visitor_list_populator.h"

namespace Pellory {

void RegisterInteriorTypes(TypeRegistry& registry) {
    registry.Add<MultiSiteInteriorConfig>().Add<MultiSiteInteriorSceneController>().Add<MultiSiteInteriorController>();
    registry.Add<MultiSiteInteriorAgentManager>();
    // `Method` is chained to the `Add` of the type that owns the handler. Both agents use the name
    // "OnTap", but each binds its own member function.
    registry.Add<MultiSiteInteriorMarchAgent>().Method("OnTap", &MultiSiteInteriorMarchAgent::OnTap);
    registry.Add<MultiSiteInteriorPveAgent>().Method("OnTap", &MultiSiteInteriorPveAgent::OnTap);
    registry.Add<MultiSiteInteriorPopulator>().Add<MultiSiteInteriorHudPopulator>();
    registry.Add<BuildingPreviewPopulator>().Add<LobbyPreviewPopulator>();
    registry.Add<MultiSitePopulator>().Add<VisitorListPopulator>();
}

} // namespace Pellory
