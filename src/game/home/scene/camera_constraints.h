#pragma once

#include "engine/camera/geometry.h"
#include "engine/scene/scene_node.h"

namespace Pellory {

/// The plane over which an interior camera pans, and how far it may go.
class CameraConstraints {
public:
    /// Its up axis is the plane's normal, and its space that of the bounds.
    SceneNode& GroundTransform() const { return *groundTransform; }
    float MaxOverscroll() const { return maxOverscroll; }
    float OverscrollCurveScale() const { return overscrollCurveScale; }

    Bounds GetBounds() const { return Bounds::FromSize(boundsCenter, GetBoundExtents()); }
    Vector3 GetBoundExtents() const;
    void RecenterBounds(Vector3 center) { boundsCenter = center; }
    /// As it lay when first asked for.
    const Plane& GroundPlane() const;

    /// Where the ray meets the ground, or else its origin.
    Vector3 GetTargetPosition(const Ray& ray) const;
    /// Where a camera must stand, at that height, for the target to lie on one of its present rays.
    Vector3 ProjectedPosition(Vector3 target, Vector3 cameraPosition, const Ray& screenRay, float height) const;

    /// How much of a distance beyond the bounds is shown, and the reverse.
    Vector3 ShownOverscroll(Vector3 offset) const;
    Vector3 OffsetOfOverscroll(Vector3 shown) const;

    static void Describe(Fields<CameraConstraints>& fields);

private:
    Handle<SceneNode> groundTransform;
    /// Along the ground's x and z.
    Vector2 boundsSize;
    float maxOverscroll = 10;
    float overscrollCurveScale = 0.5f;

    Vector3 boundsCenter;
    mutable std::optional<Plane> groundPlane;
};

} // namespace Pellory
