#include "game/realm/scene/realm_navigator.h"

#include "game/common/scenes/scene_transition_controller.h"
#include "game/realm/model/realm_service.h"
#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "game/realm/ui/site_config.h"

namespace Pellory {

bool RealmNavigator::IsRealmSceneRunning() const {
    return SceneTransitionController::IsRealmSceneRunning();
}

Ref<MultiSite> RealmNavigator::ActiveInterior() const {
    // TODO(MultiSiteInteriorSceneController): the building of the active one.
    return nullptr;
}

bool RealmNavigator::ShowsActivity(RealmKey /*activityKey*/) const {
    // TODO(RealmSceneActivityManager): whether it, or the active interior, has an actor for the activity.
    return false;
}

RealmCoordinate RealmNavigator::CameraCenter() const {
    return RealmSceneController::Current()->GetCameraController().CurrentCenter();
}

bool RealmNavigator::IsCameraFollowingOrStoppingWithin(float distance) const {
    const Handle<RealmCameraController> camera = RealmService::GetRealmCameraController();
    return camera && (camera->IsFollowing() || camera->IsStoppingWithin(distance));
}

RealmRange RealmNavigator::GetPollRange() const {
    const Handle<RealmSceneController> scene = RealmSceneController::Current();
    return scene ? scene->GetPollRange() : RealmRange::Invalid();
}

void RealmNavigator::FocusOnRealmObject(const Ref<RealmObject>& target) {
    RealmService::FocusOnRealmObject(target);
}

void RealmNavigator::FetchBuildingName(RealmCoordinate /*tile*/, Completion<void(std::string)> onName) {
    // TODO(RealmMapController): from the current map.
    onName("");
}

void RealmNavigator::FetchInteriorTypeAndZone(RealmCoordinate /*tile*/, Completion<void(int, int)> onTypeAndZone) {
    // TODO(RealmMapController): from the current map.
    onTypeAndZone(-1, 0);
}

void RealmNavigator::TransitionToRealm(Completion<> onVisible) {
    SceneTransitionController::Instance().TransitionToRealm({}, std::move(onVisible));
}

void RealmNavigator::GoToRealmLocation(RealmCoordinate tile, Completion<> onDidMove) {
    RealmService::GoToRealmLocation(tile.x, tile.y, std::move(onDidMove));
}

void RealmNavigator::EnterMultiSite(int interiorType, const Ref<MultiSite>& multiSite, int zone,
                                    const Ref<SiteConfig>& siteConfig, Callback<> dismissAction, Completion<> onEnter) {
    RealmService::EnterMultiSite(interiorType, multiSite, zone, siteConfig->multiSiteViewPair, dismissAction,
                                 std::move(onEnter));
}

void RealmNavigator::TrackMarch(const Ref<March>& /*march*/) {
    // TODO(MultiSiteInteriorSceneController): let the active one's camera follow the march.
}

} // namespace Pellory
