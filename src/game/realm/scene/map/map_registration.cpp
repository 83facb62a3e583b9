/*
 * Tells the type registry about the types of the realm map: assets, configurations, renderers and
 * actors. `Add` names a type, and the `Wire` and `Method` calls chained to it supply the functions
 * that belong to that type.
 */
#include "game/realm/scene/map/map_registration.h"

#include "engine/camera/camera.h"
#include "engine/data/type_registry.h"
#include "game/realm/scene/actors/activity_actor.h"
#include "game/realm/scene/actors/map_preview_canvas_controller.h"
#include "game/realm/scene/actors/march_actor.h"
#include "game/realm/scene/actors/march_figure.h"
#include "game/realm/scene/actors/realm_position_actor.h"
#include "game/realm/scene/actors/realm_site_visitor.h"
#include "game/realm/scene/actors/segment_actor.h"
#include "game/realm/scene/actors/site_picture.h"
#include "game/realm/scene/map/city_palette.h"
#include "game/realm/scene/map/city_scenery.h"
#include "game/realm/scene/map/ground_mesh.h"
#include "game/realm/scene/map/map_root.h"
#include "game/realm/scene/map/realm_map_controller.h"
#include "game/realm/scene/map/segment_actor_m3.h"
#include "game/realm/scene/minimap/minimap_config.h"
#include "game/realm/scene/realm_config.h"

namespace Pellory {

void RegisterRealmMapTypes(TypeRegistry& registry) {
    registry.Add<CityPalette>().Add<CityScenery>().Add<FixedMeshRenderer>();
    registry.Add<RealmConfig>().Add<MapRoot>().Add<RealmMapController>();
    registry.Add<MinimapConfigMapping>().Add<MinimapConfig>().Add<MinimapZoneLayoutConfig>();
    // `segment_actor_m3.cpp` registers this type too, with the same `Wire` function, so change
    // both places together.
    registry.Add<SegmentActorM3>().Wire(&SegmentActorM3::Wire);
    registry.Add<SegmentActor>().Add<MapPreviewCanvasController>();
    registry.Add<RealmSiteVisitor>().Add<SitePicture>().Add<MarchFigure>();
    // The text is the name under which the method is registered. The compiler doesn't compare it
    // with the C++ method, so renaming the method leaves the registered name as it was.
    registry.Add<RealmPositionActor>()
        .Wire(&RealmPositionActor::Wire)
        .Method("ShowSiteUI", &RealmPositionActor::ShowSiteUI)
        .Method("DismissSiteUI", &RealmPositionActor::DismissSiteUI);
    registry.Add<MarchActor>()
        .Method("OnWillGainCameraFocus", &MarchActor::OnWillGainCameraFocus)
        .Method("OnDidLoseCameraFocus", &MarchActor::OnDidLoseCameraFocus);
    // Unlike `MarchActor`, this type registers no method for losing the camera focus.
    registry.Add<ActivityActor>().Method("OnWillGainCameraFocus", &ActivityActor::OnWillGainCameraFocus);
}

} // namespace Pellory
