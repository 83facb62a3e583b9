/*
 * Makes the classes of the home scene known to a type registry in one call.
 * `RegisterHomeSceneTypes` adds the types, hands over their `Wire` functions and pairs some
 * methods with text names. It also registers `CreateStandee` for the scheme `standee:`, which
 * builds a model from nothing but the address of a picture.
 */
#include "game/home/scene/home_scene_types.h"

#include "engine/assets/assets.h"
#include "engine/data/type_registry.h"
#include "engine/render/sprite.h"
#include "engine/render/sprite_renderer.h"
#include "game/home/scene/canvas_razeze_background_controller.h"
#include "game/home/scene/furniture_slot_asset_controller.h"
#include "game/home/scene/furniture_slot_controller.h"
#include "game/home/scene/furniture_slot_settings.h"
#include "game/home/scene/home_analytics_controller.h"
#include "game/home/scene/home_loader.h"
#include "game/home/scene/home_scene_controller.h"
#include "game/home/scene/home_scene_layer_manager.h"
#include "game/home/scene/home_scene_references.h"
#include "game/home/scene/main_room_controller.h"
#include "game/home/scene/room_layout.h"
#include "game/home/scene/roomy_room_controller.h"

namespace Pellory {
namespace {

/// A model made of one square picture, a unit high, standing on its parent's origin.
Ref<SceneNode> CreateStandee(const std::string& pictureAddress) {
    const Ref<SceneNode> model = SceneNode::CreateTemplate("Standee");
    const Handle<SceneNode> picture = SceneNode::Create("Picture", model);
    // The picture is 1 high, so raising it by half of that puts its lower edge at 0 instead of
    // -0.5.
    picture->SetLocalPosition({0, 0.5f, 0});
    const Handle<SpriteRenderer> renderer = picture->AddComponent<SpriteRenderer>();
    renderer->SetSprite(Assets::Get<Sprite>(pictureAddress));
    // Fixes the size at 1 by 1 for every picture, because the offset of 0.5 above is only right
    // for this height.
    renderer->SetSize(Vector2::One());
    return model;
}

} // namespace

void RegisterHomeSceneTypes(TypeRegistry& registry) {
    registry.Add<HomeSceneController>().Add<HomeSceneReferences>();
    registry.Add<InteriorCameraController>().Add<OrthographicCameraFollower>();
    // The registry gets the name as text, so renaming the C++ method doesn't change it. Both must
    // be kept in step by hand.
    registry.Method("ReleaseCameraTarget", &InteriorCameraController::ReleaseCameraTarget);
    registry.Add<HomeSceneLayerManager>().Add<RoomLayerController>().Add<RoomyRoomLayerController>();
    registry.Wire(&RoomLayerController::Wire);
    registry.Method("OnRoomFocus", &RoomLayerController::OnRoomFocus)
        .Method("OnRoomUnfocus", &RoomLayerController::OnRoomUnfocus);
    registry.Add<RoomFocusSetting>().Add<RoomLayoutController>().Add<RoomLayoutManager>().Wire(
        &RoomLayoutManager::Wire);
    registry.Method("FocusOnRoom", &RoomLayoutManager::FocusOnRoom)
        .Method("ReleaseFocus", &RoomLayoutManager::ReleaseFocus);
    // `AbstractRoomController` and `FurnishedRoomController` are only wired here, not added. The
    // room controllers that are added are `MainRoomController` and `RoomyRoomController`.
    registry.Wire(&AbstractRoomController::Wire).Method("OnRoomClicked", &AbstractRoomController::OnRoomClicked);
    registry.Wire(&FurnishedRoomController::Wire).Add<MainRoomController>().Add<RoomyRoomController>();
    registry.Add<FurnitureSlotController>().Add<FurnitureSlotAssetController>().Scheme("standee:", &CreateStandee);
    registry.Add<FurnitureSlotSettings>().Wire(&FurnitureSlotSettings::Wire);
    registry.Add<HomeLoader>().Add<LandController>().Add<FurnitureController>();
    registry.Add<HomeAnalyticsController>().Add<CanvasRazezeBackgroundController>();
}

} // namespace Pellory
