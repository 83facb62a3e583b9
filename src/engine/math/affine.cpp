/*
 * Builds the transformation for a position, a rotation and a scale, and composes its inverse from
 * the inverses of the three steps.
 */
#include "engine/math/affine.h"

namespace Engine {

Affine Affine::From(Vector3 position, Quaternion rotation, Vector3 scale) {
    if (rotation == Quaternion::Identity())
        return {{scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}, position};
    return {rotation * Vector3{scale.x, 0, 0}, rotation * Vector3{0, scale.y, 0}, rotation * Vector3{0, 0, scale.z},
            position};
}

Affine Affine::InverseOf(Vector3 position, Quaternion rotation, Vector3 scale) {
    const auto reciprocal = [](float factor) { return factor == 0 ? 0 : 1 / factor; };
    const Affine unscale = From({}, {}, {reciprocal(scale.x), reciprocal(scale.y), reciprocal(scale.z)});
    // The rightmost factor applies first, so this undoes the move, then the rotation, then the
    // scale.
    return unscale * From({}, rotation.Inverse(), Vector3::One()) * Affine{.origin = -position};
}

} // namespace Engine
