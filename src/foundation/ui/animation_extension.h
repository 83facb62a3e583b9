#pragma once

#include "engine/math/animation_curve.h"
#include "runtime/ref.h"

namespace Engine {
class Animator;
} // namespace Engine

namespace Nuvo {

class AnimatorExtension {
public:
    /// Whether the animator has a parameter with this name. Returns false if `animator` is null.
    static bool AnimatorParamExists(const Handle<Animator>& animator, std::string_view name);
};

/// The functions of this class return 0 if the curve has no keys.
class AnimationCurveExtension {
public:
    static float Duration(const AnimationCurve& curve) { return curve.Duration(); }
    static float StartValue(const AnimationCurve& curve) { return curve.IsEmpty() ? 0 : curve.keys.front().value; }
    static float EndValue(const AnimationCurve& curve) { return curve.IsEmpty() ? 0 : curve.keys.back().value; }
};

} // namespace Nuvo
