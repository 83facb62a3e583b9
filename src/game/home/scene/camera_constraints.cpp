#include "game/home/scene/camera_constraints.h"

#include "foundation/ui/geometry_extension.h"
#include "foundation/utility/math_utility.h"
#include "runtime/fields.h"

namespace Pellory {

Vector3 CameraConstraints::GetBoundExtents() const {
    constexpr float anyHeight = 9999;
    return {boundsSize.x, anyHeight, boundsSize.y};
}

const Plane& CameraConstraints::GroundPlane() const {
    if (!groundPlane)
        groundPlane = Plane::Through(groundTransform->Position(), groundTransform->Up());
    return *groundPlane;
}

Vector3 CameraConstraints::GetTargetPosition(const Ray& ray) const {
    return ray.GetPoint(GroundPlane().Raycast(ray).value_or(0));
}

Vector3 CameraConstraints::ProjectedPosition(Vector3 target, Vector3 cameraPosition, const Ray& screenRay,
                                             float cameraHeight) const {
    const auto& [normal, distance] = GroundPlane();
    // If the camera were at `cameraAtTarget`, the ray would begin at the target. From there, the camera only moves
    // along the ray, so that the target stays at the same point of the screen.
    const Vector3 rayStartToCamera = cameraPosition - screenRay.origin;
    const Vector3 cameraAtTarget = target + rayStartToCamera;
    const float targetHeight = normal.Dot(target) - distance;
    const float cameraAboveRayStart = normal.Dot(rayStartToCamera);
    const float missingHeight = cameraHeight - targetHeight - cameraAboveRayStart;
    const float distanceAlongRay = missingHeight / normal.Dot(screenRay.direction);
    return cameraAtTarget + screenRay.direction * distanceAlongRay;
}

Vector3 CameraConstraints::DampOverscroll(Vector3 offset) const {
    return Vector3Extension::Map(
        offset, [this](float part) { return maxOverscroll * std::tanh(overscrollCurveScale * part / maxOverscroll); });
}

// The inverse of `DampOverscroll`, which lets the camera move beyond its bounds by at most `maxOverscroll` along each
// axis.
Vector3 CameraConstraints::UndampOverscroll(Vector3 dampedOffset) const {
    return Vector3Extension::Map(dampedOffset, [this](float part) {
        // The inverse hyperbolic tangent of 1 is infinite.
        constexpr float limit = 0.9999f;
        return maxOverscroll * MathUtility::Atanh(std::clamp(part / maxOverscroll, -limit, limit)) /
               overscrollCurveScale;
    });
}

void CameraConstraints::Describe(Fields<CameraConstraints>& fields) {
    fields.Add("ground", &CameraConstraints::groundTransform)
        .Add("boundsSize", &CameraConstraints::boundsSize)
        .Add("maxOverscroll", &CameraConstraints::maxOverscroll)
        .Add("overscrollCurveScale", &CameraConstraints::overscrollCurveScale);
}

} // namespace Pellory
