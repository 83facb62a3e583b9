#pragma once

#include "runtime/enum_names.h"

namespace Engine {

/// Easing curves. After `Linear` they come in families of three.
NAMED_ENUM(Ease, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart,
           OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo, InBack, OutBack, InOutBack,
           InBounce, OutBounce, InOutBounce);

/// Makes a back ease pass its end by a tenth.
inline constexpr float defaultOvershoot = 1.70158f;

/// Exactly 0 up to a `t` of 0, and 1 from 1 on. Only the back eases use `overshoot`.
float Eased(Ease ease, float t, float overshoot = defaultOvershoot);

} // namespace Engine
