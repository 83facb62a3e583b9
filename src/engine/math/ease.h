#pragma once

#include "runtime/enum_names.h"

namespace Engine {

/// The easing curves. After `Linear`, each family has an "In", an "Out" and an "InOut" curve. `Eased` relies on this
/// order.
NAMED_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
           OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InBack, OutBack, InOutBack,
           InBounce, OutBounce, InOutBounce);

/// With this overshoot, `OutBack` exceeds its final value by 10 %.
inline constexpr float defaultOvershoot = 1.70158f;

/// Returns the value of an easing curve at `t`. It is exactly 0 if `t` is 0 or less, and exactly 1 if `t` is 1 or more.
/// Only the `Back` curves use `overshoot`.
float Eased(Ease ease, float t, float overshoot = defaultOvershoot);

} // namespace Engine
