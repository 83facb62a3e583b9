/*
 * Pairs a getter of the camera controller with a setter for each animated value, so that the
 * controller itself applies each step.
 */
#include "game/realm/scene/realm_camera_tweens.h"

#include "engine/tween/tweens.h"
#include "game/realm/scene/realm_camera_controller.h"

namespace Pellory {

Tween RealmCameraTweens::DoOrthographicSize(RealmCameraController& target, float endValue, float duration,
                                            std::optional<Vector3> targetPosition) {
    // `targetPosition` is captured by value, because the tween runs on after this function has
    // returned.
    const auto setSize = [targetPosition](RealmCameraController& camera, float size) {
        camera.SetOrthoGraphicSize(size, targetPosition, /*checkBounds=*/false);
    };
    return Tweens::Property(target, &RealmCameraController::GetOrthographicSize, setSize, endValue, duration);
}

Tween RealmCameraTweens::DoMove(RealmCameraController& target, Vector3 endValue, float duration) {
    // This includes the height, but `SetCameraLocation` ignores it, so `endValue.y` has no effect.
    const auto getPosition = [](const RealmCameraController& camera) { return camera.CameraTransform().Position(); };
    return Tweens::Property(target, getPosition, &RealmCameraController::SetCameraLocation, endValue, duration);
}

Tween RealmCameraTweens::DoTilt(RealmCameraController& target, float endValue, float duration) {
    // `SetTilt` keeps the middle of the screen in place, so this can also shift the camera's
    // position.
    return Tweens::Property(target, &RealmCameraController::GetTilt, &RealmCameraController::SetTilt, endValue,
                            duration);
}

} // namespace Pellory
