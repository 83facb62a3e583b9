#pragma once

#include "engine/math/vector.h"

namespace Nuvo {

/// Parallel lines give results that are infinite or not a number, which callers must test for.
class MathUtility {
public:
    static float Atanh(float x);
    static constexpr float Det(Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; }

    /// How far along ab (x) and along cd (y) their lines meet; both are from 0 to 1 when the segments cross.
    static Vector2 GetParametricLineIntersectionValues(Vector2 a, Vector2 b, Vector2 c, Vector2 d);

    /// Where the line through `a1` and `a2` meets the line through `b1` and `b2`.
    static Vector2 GetIntersection(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2);
};

} // namespace Nuvo
