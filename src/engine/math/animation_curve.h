#pragma once

#include "engine/math/ease.h"
#include "runtime/fields_fwd.h"

namespace Engine {

struct CurveKey {
    float time = 0;
    float value = 0;
    /// The slope of the curve at this key. If it is null, the curve points straight at the neighbouring keys.
    std::optional<float> slope = {};

    bool operator==(const CurveKey&) const = default;
    static void Describe(Fields<CurveKey>& fields);
};

/// A value that changes over time. In data files, it is the name of an ease, such as "out_back", or a list of keys such
/// as "0 0, 0.5 1 0, 1 0". Each key consists of a time, a value and an optional slope.
struct AnimationCurve {
    /// The keys, sorted by time.
    std::vector<CurveKey> keys;

    static AnimationCurve Linear(float startTime = 0, float startValue = 0, float endTime = 1, float endValue = 1);
    /// Returns a curve from (0, 0) to (1, 1) with the shape of the ease.
    static AnimationCurve FromEase(Ease ease);

    bool IsEmpty() const { return keys.empty(); }
    /// Returns the time of the last key, or 0 if there are no keys.
    float Duration() const { return keys.empty() ? 0 : keys.back().time; }
    /// Returns the value at a time. Before the first key and after the last one, the value is constant. Without keys,
    /// it is 0.
    float Evaluate(float time) const;

    bool operator==(const AnimationCurve&) const = default;
    static void Describe(Fields<AnimationCurve>& fields);
};

} // namespace Engine
