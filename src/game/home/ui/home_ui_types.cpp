/*
 * Adds the populators of the home screens to the registry that the caller passes in. Each `Wire`
 * call directly follows the `Add` of the type whose function it passes, so keep these pairs
 * together when adding types to a chain.
 */
#include "game/home/ui/home_ui_types.h"

#include "engine/data/type_registry.h"
#include "game/home/ui/art_testing_populators.h"
#include "game/home/ui/home_hud_populator.h"
#include "game/home/ui/land_selection_popup_populator.h"
#include "game/home/ui/main_room_overlay_populator.h"
#include "game/home/ui/main_room_populator.h"
#include "game/home/ui/razeze_room_overlay_populator.h"
#include "game/home/ui/razeze_room_populator.h"
#include "game/home/ui/room_upgrade_populator.h"

namespace Pellory {

void RegisterHomeUiTypes(TypeRegistry& registry) {
    registry.Add<MainRoomPopulator>().Wire(&MainRoomPopulator::Wire).Add<MainRoomOverlayPopulator>();
    registry.Add<RazezeRoomPopulator>().Wire(&RazezeRoomPopulator::Wire).Add<RazezeRoomOverlayPopulator>();
    // The method is registered under this text, which doesn't follow along if the C++ function is
    // renamed.
    registry.Method("DismissAllViewsAndReleaseCamera", &RazezeRoomOverlayPopulator::DismissAllViewsAndReleaseCamera);
    registry.Add<ArtTestingRoomPopulator>("ArtTestingRoomPopulator")
        .Add<ArtTestingRazezeRoomPopulator>("ArtTestingRazezeRoomPopulator");
    registry.Add<RoomUpgradePopulator>().Add<LandSelectionPopupPopulator>().Add<HomeHudPopulator>();
}

} // namespace Pellory
