#include "game/realm/realm_registration.h"

#include "engine/data/type_registry.h"
#include "game/realm/model/marches/march_display_setting.h"
#include "game/realm/pointers/realm_ui_canvas_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_navigator.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/overlay_icon_config.h"
#include "game/realm/ui/realm_badges.h"
#include "game/realm/ui/realm_link.h"
#include "game/realm/ui/realm_transfer_messaging.h"
#include "game/realm/ui/shield_prevention_detail_populator.h"
#include "game/realm/ui/site_config.h"

namespace Pellory {
namespace {

void RegisterSceneTypes(TypeRegistry& registry) {
    registry.Add<RealmNavigator>().Add<RealmCameraController>().Add<SiteConfig>();
    registry.Add<RealmSceneController>().Wire(&RealmSceneController::Wire);
}

} // namespace

void RegisterRealmTypes(TypeRegistry& registry) {
    RegisterSceneTypes(registry);
    registry.Add<MarchDisplaySetting>().Add<RealmTransferMessaging>().Add<ShieldPreventionDetailPopulator>();
    registry.Add<OverlayIconConfig>().Add<RealmLinkMessageParser>().Add<RealmLinkFormatter>();
    registry.Add<RealmLink>().Method("OnGoToRealmLocation", &RealmLink::OnGoToRealmLocation);
    registry.Add<RealmUICanvasController>();
    registry.Add<AvailableRallyBadgeDataSource>().Add<IdleMarchBadgeDataSource>();
    registry.Add<IncomingAttackBadgeDataSource>().Add<IncomingRallyBadgeDataSource>();
}

} // namespace Pellory
