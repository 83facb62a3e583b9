#pragma once

#include "engine/math/vector.h"
#include "engine/tween/tween.h"

namespace Pellory {

class RealmCameraController;

/// The parts of a change between the city and its minimap.
class RealmCameraTweens {
public:
    /// With a target position, the camera stands above it from the start.
    static Tween DoOrthographicSize(RealmCameraController& target, float endValue, float duration,
                                    std::optional<Vector3> targetPosition);
    /// To above a point of the world.
    static Tween DoMove(RealmCameraController& target, Vector3 endValue, float duration);
    static Tween DoTilt(RealmCameraController& target, float endValue, float duration);
};

} // namespace Pellory
