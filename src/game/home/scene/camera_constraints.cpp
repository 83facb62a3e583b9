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
                                             float height) const {
    const auto& [normal, distance] = GroundPlane();
    const Vector3 toCamera = cameraPosition - screenRay.origin;
    const float rise = height - (normal.Dot(target) - distance) - normal.Dot(toCamera);
    return target + toCamera + screenRay.direction * (rise / normal.Dot(screenRay.direction));
}

Vector3 CameraConstraints::ShownOverscroll(Vector3 offset) const {
    return Vector3Extension::Map(
        offset, [this](float part) { return maxOverscroll * std::tanh(overscrollCurveScale * part / maxOverscroll); });
}

Vector3 CameraConstraints::OffsetOfOverscroll(Vector3 shown) const {
    return Vector3Extension::Map(shown, [this](float part) {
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
