/*
 * Reduces a rotation to fewer axes before `PathMover` applies it. The position passes through
 * unchanged.
 */
#include "ui/utility/fixed_axis_path_mover.h"

namespace Nuvo {

void FixedAxisPathMover::MoveNodeTo(Vector3 position, Quaternion rotation) {
    const Vector3 angles = rotation.EulerAngles();
    // With `ZAxisForward`, the angles {10, 90, 5} become {0, 90, 0}.
    const float aboutY = orientation == MoverOrientation::YAxisForward ? 0 : angles.y;
    const float aboutZ = orientation == MoverOrientation::ZAxisForward ? 0 : angles.z;
    PathMover::MoveNodeTo(position, Quaternion::Euler({0, aboutY, aboutZ}));
}

} // namespace Nuvo
