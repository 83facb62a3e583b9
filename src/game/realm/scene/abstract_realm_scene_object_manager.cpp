/*
 * Holds what the managers share: `Setup` stores the scene and the first display mode, and
 * `ObserveVisibleTiles` and `SetIsLoading` then reach the camera and the scene through `Scene()`,
 * so `Setup` must run before them.
 */
#include "game/realm/scene/abstract_realm_scene_object_manager.h"

#include "game/realm/scene/realm_camera_controller.h"
#include "game/realm/scene/realm_scene_controller.h"
#include "runtime/fields.h"

namespace Pellory {

RealmSceneController& AbstractRealmSceneObjectManager::Scene() const {
    return *realmSceneController;
}

void AbstractRealmSceneObjectManager::ObserveVisibleTiles(ObservationSet& observations,
                                                          const Callback<>& onChanged) const {
    const Handle<RealmCameraController> camera = &Scene().GetCameraController();
    camera->OnRealmFrustumChanged.Add(onChanged);
    // Captures the handle and the callback by value, because it runs after this function has
    // returned. `Remove` gets the same callback as `Add`, so other observers of the camera stay
    // registered.
    const auto stopObserving = [=] { camera->OnRealmFrustumChanged.Remove(onChanged); };
    observations.Add(Callback<>{/*owner=*/camera, stopObserving});
}

void AbstractRealmSceneObjectManager::Setup(RealmSceneController& scene, RealmDisplayMode initialDisplayMode) {
    realmSceneController = &scene;
    displayMode = initialDisplayMode;
}

void AbstractRealmSceneObjectManager::OnDisplayModeTransitionTrigger(RealmDisplayMode newMode, bool /*animated*/) {
    displayMode = newMode;
}

void AbstractRealmSceneObjectManager::SetIsLoading(bool value) {
    isLoading = value;
    // Comes after the assignment, so that the scene can already read this manager's new value.
    Scene().UpdateLoading();
}

void AbstractRealmSceneObjectManager::Describe(Fields<AbstractRealmSceneObjectManager>& fields) {
    fields.Add("updateEveryFrame", &AbstractRealmSceneObjectManager::updateEveryFrame);
}

} // namespace Pellory
