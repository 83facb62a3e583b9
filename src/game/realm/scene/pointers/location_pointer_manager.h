#pragma once

#include "engine/math/animation_curve.h"
#include "foundation/ui/ui_polygon.h"

namespace Pellory {

/// A manager of pointers at the edge of the screen. It defines the area in which the pointers can be.
class ILocationPointerManager {
public:
    virtual ~ILocationPointerManager() = default;

    /// The border of the area in which the pointers can be. It runs along the edge of the screen, and around controls.
    /// Its coordinates are relative to the bottom left corner of the pointers' parent.
    virtual const UIPolygon& UIPoly() const = 0;
    /// Perspective distorts the positions of targets that are off the screen. This curve says how much of the
    /// distortion is removed before a pointer points there, from 0 (nothing) to 1 (all). Its input is the target's
    /// distance from the screen, in widths of the screen.
    virtual const AnimationCurve& PerspectiveCurve() const = 0;
};

} // namespace Pellory
