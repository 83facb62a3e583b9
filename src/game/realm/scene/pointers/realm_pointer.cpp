/*
 * Points to a position on the realm map that is stored in tiles and converted to world space when
 * it is needed. `UpdatePointer` stores the position and the target, and then lets the base class
 * do the placing through the overrides here. A tap prefers the coordinates in the target's record
 * to the stored position.
 */
#include "game/realm/scene/pointers/realm_pointer.h"

#include "engine/data/type_registry.h"
#include "engine/text/text.h"
#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/core/stores/config_store.h"
#include "game/realm/model/marches/march_extension.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/model/realm_utility.h"
#include "game/realm/records/activity.h"
#include "game/realm/records/march.h"
#include "game/realm/records/site.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/fields.h"

namespace Pellory {

void RealmPointer::UpdatePointer(float newX, float newY, ILocationPointerManager& manager,
                                 const Ref<RealmObject>& target, const LocationPointerLook& look) {
    // The position is stored before the call to the base class, because `GetTargetWorldPosition`
    // calculates from it.
    x = newX;
    y = newY;
    locationTarget = target;
    LocationPointer::UpdatePointer(manager, look);
}

void RealmPointer::OnDespawned() {
    LocationPointer::OnDespawned();
    // A pointer that waits in the pool then no longer refers to the record of its last target.
    locationTarget = nullptr;
}

void RealmPointer::OnClick() {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    if (!scene)
        return;
    // This is the fallback for a target of another type. The position may lie between two tiles,
    // so it is turned into a single tile.
    RealmCoordinate tile = RealmCoordinate::FromVector({x, y});
    int z = 0;
    if (const Ref<Site> site = locationTarget.As<Site>()) {
        tile = {site->x, site->y};
        z = site->z;
    } else if (const Ref<March> march = locationTarget.As<March>()) {
        // A march moves, so its tile is calculated at the moment of the tap. Its `z` stays 0.
        tile = MarchExtension::GetCurrentCoordinate(*march);
    } else if (const Ref<Activity> activity = locationTarget.As<Activity>()) {
        tile = {activity->x, activity->y};
        z = activity->z;
    }
    RealmService::CenterAndOpenMenu(*scene, scene->GetCameraController(), tile.x, tile.y, z, locationTarget);
}

Handle<BaseCameraController> RealmPointer::FindCamera() const {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    return scene ? &scene->GetCameraController() : nullptr;
}

Vector3 RealmPointer::GetTargetWorldPosition() const {
    return RealmUtility::FloatRealmCoordinateToRealmPosition(x, y);
}

void RealmPointer::UpdateDistance(Vector3 targetPosition) {
    const Handle<RealmCameraController> camera = cameraController.As<RealmCameraController>();
    if (!distanceContainer || !distanceContainer->IsActiveSelf() || !distanceLabel || !camera)
        return;
    // Shows the distance as the time that a march with the base speed needs from the middle of the screen to the
    // target.
    const float marchSpeed = ConfigStore::Config().marchSpeedBase * RealmUtility::TILE_SIZE;
    // This also prevents a division by zero below.
    if (marchSpeed <= 0)
        return distanceLabel->SetText(LocalizedString(RealmUtility::DEFAULT_TIME_STRING));
    const Vector2 center = camera->NormalizedScreenToRealmPosition(BaseCameraController::normalizedScreenCenter);
    // Only x and z count, because the height doesn't matter on the map. The tile size cancels out:
    // with a base speed of 2, a target 10 tiles from the center is 10 / 2 = 5 seconds away.
    const double seconds = (Vector2{targetPosition.x, targetPosition.z} - center).Magnitude() / marchSpeed;
    distanceLabel->SetText(seconds < 1 ? std::string(LocalizedString("< 1s"))
                                       : LocalizationUtility::FormatAbbreviatedTimeSpan(seconds));
}

void RealmPointer::Describe(Fields<RealmPointer>& fields) {
    // The position and the target are missing here because `UpdatePointer` sets them at run time.
    fields.Inherit<LocationPointer>();
}

const Registration realmPointer([](TypeRegistry& types) { types.Add<RealmPointer>(); });

} // namespace Pellory
