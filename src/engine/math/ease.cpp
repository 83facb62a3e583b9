#include "engine/math/ease.h"

#include "runtime/numeric.h"

#include <numbers>

namespace Engine {
namespace {

enum class Family { Sine, Quad, Cubic, Quart, Quint, Expo, Back, Bounce };
enum class Side { In, Out, Both };

constexpr float pi = std::numbers::pi_v<float>;

/// Returns the position of a ball that falls from 0 to 1 and then bounces three times. Each bounce is a quarter as high
/// as the one before.
float BounceOut(float t) {
    // `x` is the time in units of the first fall. The three bounces take 1, 1/2 and 1/4 of such a unit.
    const float x = t * 2.75f;
    const auto arc = [x](float middle, float height) { return (x - middle) * (x - middle) + 1 - height; };
    if (x < 1)
        return arc(0, 1);
    if (x < 2)
        return arc(1.5f, 1 / 4.0f);
    return x < 2.5f ? arc(2.25f, 1 / 16.0f) : arc(2.625f, 1 / 64.0f);
}

float EaseIn(Family family, float t, float overshoot) {
    switch (family) {
    case Family::Sine: return 1 - std::cos(t * pi / 2);
    case Family::Quad: return t * t;
    case Family::Cubic: return t * t * t;
    case Family::Quart: return t * t * t * t;
    case Family::Quint: return t * t * t * t * t;
    case Family::Expo: return std::exp2(10 * (t - 1));
    case Family::Back: return t * t * ((overshoot + 1) * t - overshoot);
    case Family::Bounce: return 1 - BounceOut(1 - t);
    }
    return t;
}

} // namespace

float Eased(Ease ease, float t, float overshoot) {
    if (t <= 0 || t >= 1 || ease == Ease::Linear)
        return Clamp01(t);
    // The enumeration lists three curves for each family: "In", "Out" and "InOut".
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const auto family = static_cast<Family>(index / 3);
    const auto side = static_cast<Side>(index % 3);
    if (side == Side::In)
        return EaseIn(family, t, overshoot);
    if (side == Side::Out)
        return 1 - EaseIn(family, 1 - t, overshoot);

    // Each half of the curve is scaled to half the height, so a `Back` curve must go twice as far beyond its ends. The
    // factor 1.525 has about this effect.
    const float adjustedOvershoot = family == Family::Back ? overshoot * 1.525f : overshoot;
    return t < 0.5f ? EaseIn(family, 2 * t, adjustedOvershoot) / 2
                    : 1 - EaseIn(family, 2 - 2 * t, adjustedOvershoot) / 2;
}

} // namespace Engine
