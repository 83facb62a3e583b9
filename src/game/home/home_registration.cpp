/*
 * Registers the home's classes, their wiring functions and some callable methods with a
 * TypeRegistry, so that data can refer to them. RegisterHomeTypes is the entry point and passes
 * the same registry to three helpers, for the scene, the rooms and the interface. Add takes a
 * class, Wire takes a function that belongs to a class, and Method ties a text name to a member
 * function. A class that isn't listed here isn't registered by this code, so a new scene or
 * interface class needs its own entry.
 */
#include "game/home/home_registration.h"

#include "engine/data/type_registry.h"
#include "game/home/scene/agents/home_agent_manager.h"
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
#include "game/home/scene/standee.h"
#include "game/home/ui/art_testing_populators.h"
#include "game/home/ui/home_badges.h"
#include "game/home/ui/home_hud_populator.h"
#include "game/home/ui/land_selection_popup_populator.h"
#include "game/home/ui/main_room_overlay_populator.h"
#include "game/home/ui/main_room_populator.h"
#include "game/home/ui/razeze_room_overlay_populator.h"
#include "game/home/ui/razeze_room_populator.h"
#include "game/home/ui/room_upgrade_populator.h"

namespace Pellory {
namespace {

void RegisterSceneTypes(TypeRegistry& registry) {
    registry.Add<HomeSceneController>().Add<HomeSceneReferences>().Add<HomeAnalyticsController>();
    registry.Add<InteriorCameraController>().Add<OrthographicCameraFollower>();
    registry.Add<HomeLoader>().Add<LandController>().Add<FurnitureController>();
    registry.Add<HomeAgentManager>();
    registry.Add<CanvasRazezeBackgroundController>();
}

void RegisterRoomTypes(TypeRegistry& registry) {
    registry.Add<HomeSceneLayerManager>().Add<RoomLayerController>().Add<RoomyRoomLayerController>();
    registry.Wire(&RoomLayerController::Wire);
    // The texts are the names under which the methods are registered. Renaming a method in C++
    // doesn't change them, and changing a text breaks the data that uses it.
    registry.Method("OnRoomFocus", &RoomLayerController::OnRoomFocus)
        .Method("OnRoomUnfocus", &RoomLayerController::OnRoomUnfocus);
    registry.Add<RoomFocusSetting>().Add<RoomLayoutController>();
    registry.Add<RoomLayoutManager>().Wire(&RoomLayoutManager::Wire);
    registry.Method("FocusOnRoom", &RoomLayoutManager::FocusOnRoom)
        .Method("ReleaseFocus", &RoomLayoutManager::ReleaseFocus);
    // AbstractRoomController and FurnishedRoomController get wiring but no Add here, unlike the
    // two concrete room controllers that follow.
    registry.Wire(&AbstractRoomController::Wire).Method("OnRoomClicked", &AbstractRoomController::OnRoomClicked);
    registry.Wire(&FurnishedRoomController::Wire).Add<MainRoomController>().Add<RoomyRoomController>();
    // Scheme ties the prefix "standee:" to a function instead of a class, and the colon is part of
    // the registered text.
    registry.Add<FurnitureSlotController>().Add<FurnitureSlotAssetController>().Scheme("standee:", &CreateStandee);
    registry.Add<FurnitureSlotSettings>().Wire(&FurnitureSlotSettings::Wire);
}

void RegisterInterfaceTypes(TypeRegistry& registry) {
    registry.Add<MainRoomPopulator>().Wire(&MainRoomPopulator::Wire).Add<MainRoomOverlayPopulator>();
    registry.Add<RazezeRoomPopulator>().Wire(&RazezeRoomPopulator::Wire).Add<RazezeRoomOverlayPopulator>();
    registry.Method("DismissAllViewsAndReleaseCamera", &RazezeRoomOverlayPopulator::DismissAllViewsAndReleaseCamera);
    // These two are registered under explicit names, whereas the other Add calls leave the name to
    // the registry. The texts therefore have to be kept in step by hand if the classes are
    // renamed.
    registry.Add<ArtTestingRoomPopulator>("ArtTestingRoomPopulator")
        .Add<ArtTestingRazezeRoomPopulator>("ArtTestingRazezeRoomPopulator");
    registry.Add<RoomUpgradePopulator>().Add<LandSelectionPopupPopulator>().Add<HomeHudPopulator>();
    registry.Add<ConstructionTimerMenuButtonBadgeDataSource>().Add<UpgradableRoomBadgeDataSource>();
}

} // namespace

void RegisterHomeTypes(TypeRegistry& registry) {
    RegisterSceneTypes(registry);
    RegisterRoomTypes(registry);
    RegisterInterfaceTypes(registry);
}

} // namespace Pellory
