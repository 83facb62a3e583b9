#pragma once

#include "engine/navigation/path_mover.h"

namespace Nuvo {

/// Moves a character along a path, and turns it only around a single axis. So the character doesn't tilt on a slope.
class FixedAxisPathMover final : public PathMover {
public:
    void MoveNodeTo(Vector3 position, Quaternion rotation) override;
};

} // namespace Nuvo
