#pragma once

#include "engine/navigation/path_mover.h"

namespace Nuvo {

/// Turns its character about one axis only, so that it never tilts on a slope.
class FixedAxisPathMover final : public PathMover {
public:
    void FinishMovement(Vector3 position, Quaternion rotation) override;
};

} // namespace Nuvo
