#include "game/home/scene/home_scene_types.h"

#include "engine/data/type_registry.h"
#include "game/home/scene/abstract_room_controller.h"
#include "game/home/scene/furniture_slot_settings.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/scene/interior_character_facing_direction.h"
#include "game/home/scene/room_layout.h"

namespace Pellory {

void RegisterHomeSceneTypes(TypeRegistry& registry) {
    registry.Add<HomeSceneReferences>().Add<InteriorCameraController>().Add<OrthographicCameraFollower>();
    registry.Add<HomeSceneLayerManager>().Add<RoomLayerController>().Wire(&RoomLayerController::Wire);
    registry.Method("OnRoomFocus", &RoomLayerController::OnRoomFocus)
        .Method("OnRoomUnfocus", &RoomLayerController::OnRoomUnfocus);
    registry.Add<RoomFocusSetting>().Add<RoomLayoutController>().Add<RoomLayoutManager>().Wire(
        &RoomLayoutManager::Wire);
    registry.Method("FocusOnRoom", &RoomLayoutManager::FocusOnRoom)
        .Method("ReleaseFocus", &RoomLayoutManager::ReleaseFocus);
    registry.Wire(&AbstractRoomController::Wire).Method("OnRoomClicked", &AbstractRoomController::OnRoomClicked);
    registry.Add<FurnitureSlotSettings>().Add<InteriorCharacterFacingDirection>();
}

} // namespace Pellory
