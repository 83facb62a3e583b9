#pragma once

#include "engine/math/animation_curve.h"
#include "foundation/ui/ui_polygon.h"

namespace Pellory {

/// Whoever owns screen-edge pointers, and says where they may lie.
class ILocationPointerManager {
public:
    virtual ~ILocationPointerManager() = default;

    /// In the units of the pointers' parent. A pointer stops before whichever outline it meets first.
    virtual const UIPolygon& UIPoly() const = 0;
    /// By how far off the screen a target is, in widths of the screen: how much of its direction comes from where it
    /// lies beside the camera, which still holds behind it, and not from where the camera would show it.
    virtual const AnimationCurve& PerspectiveCurve() const = 0;
};

} // namespace Pellory
