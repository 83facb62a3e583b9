#pragma once

#include "engine/math/vector.h"

namespace Nuvo {

/// The functions for intersections return infinite numbers or NaN if the lines are parallel. Callers must check this.
class MathUtility {
public:
    static float Atanh(float x);
    static constexpr float Det(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

    /// Returns where the lines `ab` and `cd` cross. `x` is the position on the first line, from 0 at `a` to 1 at `b`.
    /// `y` is the position on the second line, from 0 at `c` to 1 at `d`.
    static Vector2 GetParametricLineIntersectionValues(Vector2 a, Vector2 b, Vector2 c, Vector2 d);

    /// Returns the point where the line through `a1` and `a2` crosses the line through `b1` and `b2`.
    static Vector2 GetIntersection(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2);
};

} // namespace Nuvo
