#pragma once

#include "engine/math/ease.h"
#include "runtime/fields_fwd.h"

namespace Engine {

struct CurveKey {
    float time = 0;
    float value = 0;
    /// Without one, the curve runs straight at the neighbouring key.
    std::optional<float> slope = {};

    bool operator==(const CurveKey&) const = default;
    static void Describe(Fields<CurveKey>& fields);
};

/// A value over time. In data, an ease's name ("out_back"), or keys of "time value" and an optional
/// slope: "0 0, 0.5 1 0, 1 0".
struct AnimationCurve {
    /// In order of time.
    std::vector<CurveKey> keys;

    static AnimationCurve Linear(float startTime = 0, float startValue = 0, float endTime = 1, float endValue = 1);
    /// From (0, 0) to (1, 1).
    static AnimationCurve FromEase(Ease ease);

    bool IsEmpty() const { return keys.empty(); }
    /// The time of the last key.
    float Duration() const { return keys.empty() ? 0 : keys.back().time; }
    /// Level beyond the first and last keys; 0 without any.
    float Evaluate(float time) const;

    bool operator==(const AnimationCurve&) const = default;
    static void Describe(Fields<AnimationCurve>& fields);
};

} // namespace Engine
