#pragma once

#include "engine/camera/geometry.h"
#include "engine/scene/scene_node.h"

namespace Pellory {

/// The ground plane over which the camera of an interior moves, and the area to which this movement is limited.
class CameraConstraints {
public:
    /// The node that defines the ground plane: its up axis is the plane's normal. The bounds are in its local space.
    SceneNode& GroundTransform() const { return *groundTransform; }
    float MaxOverscroll() const { return maxOverscroll; }
    float OverscrollCurveScale() const { return overscrollCurveScale; }

    Bounds GetBounds() const { return Bounds::FromSize(boundsCenter, GetBoundExtents()); }
    Vector3 GetBoundExtents() const;
    void RecenterBounds(Vector3 center) { boundsCenter = center; }
    /// Calculates the plane from the node `GroundTransform` at the first call. The plane doesn't change if the node
    /// moves later.
    const Plane& GroundPlane() const;

    /// Returns the point where the ray meets the ground plane. If they don't meet, returns the origin of the ray.
    Vector3 GetTargetPosition(const Ray& ray) const;
    /// Returns where the camera must move so that `target` appears at a certain point of the screen. `cameraPosition`
    /// is the camera's current position, and `screenRay` is its current ray through this point. The returned position
    /// is `cameraHeight` above the ground plane.
    Vector3 ProjectedPosition(Vector3 target, Vector3 cameraPosition, const Ray& screenRay, float cameraHeight) const;

    /// Returns how far the camera really moves when the player drags it beyond its bounds by `offset`. This is less
    /// than `offset`. The next function does the reverse.
    Vector3 DampOverscroll(Vector3 offset) const;
    Vector3 UndampOverscroll(Vector3 dampedOffset) const;

    static void Describe(Fields<CameraConstraints>& fields);

private:
    Handle<SceneNode> groundTransform;
    /// The size of the area in which the camera can move, along the x and z axes of the ground node.
    Vector2 boundsSize;
    float maxOverscroll = 10;
    float overscrollCurveScale = 0.5f;

    Vector3 boundsCenter;
    mutable std::optional<Plane> groundPlane;
};

} // namespace Pellory
