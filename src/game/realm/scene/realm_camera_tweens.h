#pragma once

#include "engine/math/vector.h"
#include "engine/tween/tween.h"

namespace Pellory {

class RealmCameraController;

/// The animations for the change between the city and its minimap.
class RealmCameraTweens {
public:
    /// Animates the orthographic size of the camera. If `targetPosition` is set, the camera stays above it.
    static Tween DoOrthographicSize(RealmCameraController& target, float endValue, float duration,
                                    std::optional<Vector3> targetPosition);
    /// Moves the camera above `endValue`, without changing its height.
    static Tween DoMove(RealmCameraController& target, Vector3 endValue, float duration);
    static Tween DoTilt(RealmCameraController& target, float endValue, float duration);
};

} // namespace Pellory
