/*
 * Hands the realm's classes, and a few of their methods, to the engine's type registry.
 * RegisterRealmTypes is the way in: it runs the local helpers for scene, pointer, minimap,
 * coordinate and city classes, then the functions for the map and interiors, and adds the
 * remaining classes itself. The helpers work on the one registry passed in and keep nothing of
 * their own. Classes are template arguments, so an unknown one fails to compile, while method
 * names are strings that the compiler can't compare with the data.
 */
#include "game/realm/realm_registration.h"

#include "engine/data/type_registry.h"
#include "game/realm/scene/interior/interior_registration.h"
#include "game/realm/scene/map/map_registration.h"
#include "game/realm/scene/minimap/indicator_animator.h"
#include "game/realm/scene/minimap/minimap_bookmark_manager.h"
#include "game/realm/scene/minimap/minimap_discovery_manager.h"
#include "game/realm/scene/minimap/minimap_grid.h"
#include "game/realm/scene/minimap/minimap_group_manager.h"
#include "game/realm/scene/minimap/minimap_indicator_manager.h"
#include "game/realm/scene/minimap/minimap_navigation_view_populator.h"
#include "game/realm/scene/minimap/minimap_segment_selection_handler.h"
#include "game/realm/scene/minimap/minimap_zone_label.h"
#include "game/realm/scene/pointers/interior_pointer.h"
#include "game/realm/scene/pointers/location_pointer_animation_controller.h"
#include "game/realm/scene/pointers/multi_site_interior_scene_discovery_manager.h"
#include "game/realm/scene/pointers/realm_pointer.h"
#include "game/realm/scene/pointers/realm_scene_discovery_manager.h"
#include "game/realm/scene/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_navigator.h"
#include "game/realm/scene/realm_scene_activity_manager.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/scene/realm_scene_march_manager.h"
#include "game/realm/scene/realm_scene_segment_manager.h"
#include "game/realm/scene/realm_scene_site_manager.h"
#include "game/realm/ui/cities/player_site_selection_overlay_populator.h"
#include "game/realm/ui/cities/pve_site_selection_overlay_populator.h"
#include "game/realm/ui/cities/teleport_use_populator.h"
#include "game/realm/ui/cities/user_city_preview_populator.h"
#include "game/realm/ui/coordinates/create_bookmark_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_child_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_input_child_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_input_populator.h"
#include "game/realm/ui/coordinates/realm_coordinate_populator.h"
#include "game/realm/ui/march/insufficient_march_slot_populator.h"
#include "game/realm/ui/march/march_display_setting.h"
#include "game/realm/ui/march/march_loot_populator.h"
#include "game/realm/ui/march/march_overlay_populator.h"
#include "game/realm/ui/march/march_selection_dialog_populator.h"
#include "game/realm/ui/march/player_march_preview_populator.h"
#include "game/realm/ui/march/pve_preview_populator.h"
#include "game/realm/ui/march/resource_node_preview_populator.h"
#include "game/realm/ui/march/reward_dump_preview_populator.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "game/realm/ui/rally/rally_detail_view_populator.h"
#include "game/realm/ui/rally/rally_duration_setup_view_populator.h"
#include "game/realm/ui/rally/reinforcer_info_view_populator.h"
#include "game/realm/ui/realm_badges.h"
#include "game/realm/ui/realm_link.h"
#include "game/realm/ui/security/security_view_populator.h"
#include "game/realm/ui/security/shield_prevention_detail_populator.h"
#include "game/realm/ui/security/shield_prevention_hud_populator.h"
#include "game/realm/ui/site_config.h"
#include "game/realm/ui/transfer/realm_transfer_messaging.h"
#include "game/realm/ui/transfer/view_cities_populator.h"

namespace Pellory {
namespace {

// SiteConfig is added here with the scene classes, although its header lies under `ui`.
void RegisterSceneTypes(TypeRegistry& registry) {
    registry.Add<RealmNavigator>().Add<RealmCameraController>().Add<SiteConfig>();
    // Wire receives a function without a string, so this call gives data no name for it, unlike
    // the calls of Method below.
    registry.Add<RealmSceneController>().Wire(&RealmSceneController::Wire);
    registry.Add<RealmSceneSegmentManager>().Add<RealmSceneSiteManager>().Add<RealmSceneActivityManager>();
    registry.Add<RealmSceneMarchManager>();
}

// Covers the pointers of the realm and of interiors together, along with the managers and the
// canvas controller that go with them.
void RegisterPointerTypes(TypeRegistry& registry) {
    registry.Add<RealmUICanvasController>().Add<LocationPointerAnimationController>();
    registry.Add<RealmPointer>().Add<RealmSceneDiscoveryManager>();
    registry.Add<InteriorPointer>().Add<MultiSiteInteriorSceneDiscoveryManager>();
    // This is called on the registry itself, not after an Add. LocationPointer isn't added in this
    // function, so the member pointer alone tells which class the method belongs to. The string is
    // what data refers to: renaming the C++ method is harmless as long as the string stays.
    registry.Method("OnClick", &LocationPointer::OnClick);
}

// Two classes here also expose a method. Each Method call follows the Add of its own class, so
// keep such pairs together when reordering the chains.
void RegisterMinimapTypes(TypeRegistry& registry) {
    registry.Add<MinimapGrid>().Add<MinimapBookmarkManager>().Add<MinimapDiscoveryManager>();
    registry.Add<MinimapGroupManager>().Add<MinimapIndicatorManager>();
    // MinimapPointer has no header of its own name in the list above; its declaration arrives
    // through another include. Removing a minimap header that seems unused can therefore break
    // this line.
    registry.Add<MinimapPointer>().Method("OnPointerSelected", &MinimapPointer::OnPointerSelected);
    registry.Add<MinimapZoneLabel>().Add<IndicatorAnimator>().Add<MinimapNavigationViewPopulator>();
    // The string repeats the name of the method, but nothing ties the two together. After a rename
    // in C++ the old string still compiles and remains the name that data has to use.
    registry.Add<MinimapSegmentSelectionHandler>().Method("HandleSelectionEvent",
                                                          &MinimapSegmentSelectionHandler::HandleSelectionEvent);
}

// The views for coordinates and bookmarks are added first, then the child populators that have
// headers of their own beside them.
void RegisterCoordinateTypes(TypeRegistry& registry) {
    registry.Add<RealmCoordinatePopulator>().Add<RealmCoordinateInputPopulator>().Add<CreateBookmarkPopulator>();
    registry.Add<RealmCoordinateChildPopulator>().Add<RealmCoordinateInputChildPopulator>();
}

// The security and shield populators are registered here as well, although their headers lie in a
// different folder from the city ones. ViewCitiesPopulator is not among these classes:
// RegisterRealmTypes adds it directly.
void RegisterCityTypes(TypeRegistry& registry) {
    registry.Add<PlayerSiteSelectionOverlayPopulator>().Add<PveSiteSelectionOverlayPopulator>();
    registry.Add<OtherUserCityPreviewPopulator>().Add<TeleportUsePopulator>().Add<SecurityViewPopulator>();
    registry.Add<ShieldPreventionHudPopulator>().Add<ShieldPreventionDetailPopulator>();
}

} // namespace

// A new realm class that data should name needs an Add here or in one of the helpers. The helpers
// above are local to this source, so this function is their only caller.
void RegisterRealmTypes(TypeRegistry& registry) {
    RegisterSceneTypes(registry);
    RegisterPointerTypes(registry);
    RegisterMinimapTypes(registry);
    RegisterCoordinateTypes(registry);
    RegisterCityTypes(registry);
    // This and the next function come from the registration headers of the map and of interiors,
    // so classes of those areas belong there and not in the lists below.
    RegisterRealmMapTypes(registry);
    RegisterInteriorTypes(registry);
    registry.Add<MarchDisplaySetting>().Add<RealmTransferMessaging>().Add<ViewCitiesPopulator>();
    registry.Add<OverlayIconConfig>().Add<RealmLinkMessageParser>().Add<RealmLinkFormatter>();
    // RealmLink is kept out of the chain before it because it also exposes a method, which is
    // given right after its Add.
    registry.Add<RealmLink>().Method("OnGoToRealmLocation", &RealmLink::OnGoToRealmLocation);
    registry.Add<MarchSelectionDialogPopulator>().Add<PlayerMarchPreviewPopulator>();
    registry.Add<PvePreviewPopulator>().Add<ResourceNodePreviewPopulator>().Add<RewardDumpPreviewPopulator>();
    registry.Add<MarchOverlayPopulator>().Add<MarchLootPopulator>().Add<InsufficientMarchSlotPopulator>();
    registry.Add<RallyDetailViewPopulator>().Add<RallyDurationSetupViewPopulator>().Add<ReinforcerInfoViewPopulator>();
    // The four badge sources are separate classes, so each needs its own Add; registering one
    // doesn't bring in the others.
    registry.Add<AvailableRallyBadgeDataSource>().Add<IdleMarchBadgeDataSource>();
    registry.Add<IncomingAttackBadgeDataSource>().Add<IncomingRallyBadgeDataSource>();
}

} // namespace Pellory
