/*
 * Answers questions about the realm's scenes and passes orders on to them, through
 * `SceneTransitionController`, `RealmService` and the controllers of the scenes. The class
 * declares no fields: it looks up a controller at the moment of a call, so nothing has to be
 * updated when a scene is loaded or dismissed. Queries that test for a missing controller answer
 * with null, false or an invalid range. Building names and interior types arrive through
 * callbacks, because `GetMap` must deliver the map first.
 */
#include "engine/data/type_registry.h"
#include "engine/scene/component.h"
#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_scene.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/interior/multi_site_interior_controller.h"
#include "game/realm/scene/map/map_root.h"
#include "game/realm/scene/map/realm_map_controller.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_activity_manager.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/site_config.h"

namespace Pellory {
namespace {

/// Implements `IRealmScene`, through which other code uses the scenes that show the city. It belongs to the persistent
/// scene, so it also exists while none of these scenes is loaded.
class RealmNavigator final : public Component, public IRealmScene {
public:
    bool IsRealmSceneRunning() const override;
    Ref<MultiSite> ActiveInterior() const override;
    bool ShowsActivity(RealmKey activityKey) const override;

    RealmCoordinate CameraCenter() const override;
    bool IsCameraFollowingOrStoppingWithin(float distance) const override;
    RealmRange GetPollRange() const override;
    void FocusOnRealmObject(const Ref<RealmObject>& target) override;

    void FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) override;
    void FetchInteriorTypeAndZone(RealmCoordinate tile, Completion<void(int, int)> onTypeAndZone) override;

    void TransitionToRealm(Completion<> onVisible) override;
    void GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) override;
    void EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone, const Ref<SiteConfig>& siteConfig,
                        Callback<> onSiteListDismissed, Completion<> onEnter) override;
    void TrackMarch(const Ref<March>& march) override;

protected:
    // Publishes this object through the inherited `current` as soon as it is created. A second
    // navigator would take the place of the first.
    void OnCreate() override { current = this; }
};

} // namespace

bool RealmNavigator::IsRealmSceneRunning() const {
    return SceneTransitionController::IsRealmSceneRunning();
}

// Null means that no interior is active.
Ref<MultiSite> RealmNavigator::ActiveInterior() const {
    const auto interior = SceneTransitionController::GetActiveMultiSiteInteriorController();
    return interior ? interior->GetMultiSite() : nullptr;
}

// An activity that is still waiting in the manager's spawn queue has no actor yet, so it doesn't
// count as shown.
bool RealmNavigator::ShowsActivity(RealmKey activityKey) const {
    const Handle<RealmSceneActivityManager> activities = RealmSceneActivityManager::Instance();
    return activities && activities->GetActivityController(activityKey);
}

// May only be called while the realm scene is loaded, because there is no center to return without
// its camera.
RealmCoordinate RealmNavigator::CameraCenter() const {
    return RealmSceneController::Current()->GetCameraController().CurrentCenter();
}

// `distance` only matters if the camera isn't following. Without a camera, the answer is false.
bool RealmNavigator::IsCameraFollowingOrStoppingWithin(float distance) const {
    const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController();
    return camera && (camera->IsFollowing() || camera->IsStoppingWithin(distance));
}

// Without a scene, this is the same invalid range that the scene controller returns for the
// minimap, so callers can treat both cases alike.
RealmRange RealmNavigator::GetPollRange() const {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    return scene ? scene->GetPollRange() : RealmRange::Invalid();
}

void RealmNavigator::FocusOnRealmObject(const Ref<RealmObject>& target) {
    RealmService::FocusOnRealmObject(target);
}

// `onName` gets an empty string if there is no map. The lambda holds copies of `tile` and
// `onName`, so it can also run after this method has returned.
void RealmNavigator::FetchBuildingName(RealmCoordinate tile, Completion<void(std::string)> onName) {
    RealmMapController::Instance().GetMap([=](const Ref<MapRoot>& map) {
        if (map)
            map->FetchBuildingName(tile.x, tile.y, onName);
        else
            onName("");
    });
}

// Without a map, the callback gets the two constants of `MapRoot` that stand for no building and
// no zone, so it still runs.
void RealmNavigator::FetchInteriorTypeAndZone(RealmCoordinate tile, Completion<void(int, int)> onTypeAndZone) {
    RealmMapController::Instance().GetMap([=](const Ref<MapRoot>& map) {
        if (map)
            map->FetchInteriorTypeAndZone(tile.x, tile.y, onTypeAndZone);
        else
            onTypeAndZone(MapRoot::noBuilding, MapRoot::noZone);
    });
}

void RealmNavigator::TransitionToRealm(Completion<> onVisible) {
    SceneTransitionController::Instance().TransitionToRealm(/*onStart=*/{}, std::move(onVisible));
}

void RealmNavigator::GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) {
    RealmService::GoToRealmLocation(tile.x, tile.y, std::move(onDidMove));
}

// `siteConfig` must not be null, because its view pair is read here. The rest of it isn't passed
// on.
void RealmNavigator::EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                    const Ref<SiteConfig>& siteConfig, Callback<> onSiteListDismissed,
                                    Completion<> onEnter) {
    RealmService::EnterMultiSite(interiorType, multiSite, zone, siteConfig->multiSiteViewPair, onSiteListDismissed,
                                 std::move(onEnter));
}

// The march is dropped if no interior is active, and isn't kept for the next one.
void RealmNavigator::TrackMarch(const Ref<March>& march) {
    if (const auto interior = SceneTransitionController::GetActiveMultiSiteInteriorController())
        interior->TrackMarch(march);
}

const Registration realmNavigator([](TypeRegistry& types) { types.Add<RealmNavigator>(); });

} // namespace Pellory
