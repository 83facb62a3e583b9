#pragma once

#include "engine/math/animation_curve.h"
#include "runtime/ref.h"

namespace Engine {
class Animator;
} // namespace Engine

namespace Nuvo {

class AnimatorExtension {
public:
    /// False without an animator.
    static bool AnimatorParamExists(const Handle<Animator>& animator, std::string_view name);
};

/// Each is 0 for a curve without keys.
class AnimationCurveExtension {
public:
    static float Duration(const AnimationCurve& curve) { return curve.Duration(); }
    static float StartValue(const AnimationCurve& curve) { return curve.IsEmpty() ? 0 : curve.keys.front().value; }
    static float EndValue(const AnimationCurve& curve) { return curve.IsEmpty() ? 0 : curve.keys.back().value; }
};

} // namespace Nuvo
