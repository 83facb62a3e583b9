/*
 * Calculates the inverse hyperbolic tangent and the crossing points of lines, the latter from
 * determinants.
 */
#include "foundation/utility/math_utility.h"

namespace Nuvo {

float MathUtility::Atanh(float x) {
    // The result is finite only for `x` between -1 and 1, both excluded.
    return 0.5f * std::log((1 + x) / (1 - x));
}

Vector2 MathUtility::GetParametricLineIntersectionValues(Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
    // This is 0 if the lines are parallel.
    const float divisor = Det(b - a, d - c);
    const float positionOnAb = Det(c - a, d - c) / divisor;
    const float positionOnCd = Det(c - a, b - a) / divisor;
    return {positionOnAb, positionOnCd};
}

Vector2 MathUtility::GetIntersection(Vector2 a1, Vector2 a2, Vector2 b1, Vector2 b2) {
    return (Det(a1, a2) * (b1 - b2) - (a1 - a2) * Det(b1, b2)) / Det(a1 - a2, b1 - b2);
}

} // namespace Nuvo
