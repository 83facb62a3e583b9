#include "engine/math/animation_curve.h"

#include "engine/math/short_form.h"
#include "runtime/text.h"

#include <algorithm>

namespace Engine {
namespace {

/// Returns the value of a cubic Hermite curve between two keys. It is computed as a straight line plus a bend at each
/// end.
float Interpolate(const CurveKey& from, const CurveKey& to, float time) {
    const float span = to.time - from.time;
    const float rise = to.value - from.value;
    const float t = (time - from.time) / span;
    // How much the slope of the curve differs from that of the straight line at each end. If a key has no slope, the
    // curve points along the line there.
    const float startBend = from.slope ? *from.slope * span - rise : 0;
    const float endBend = to.slope ? rise - *to.slope * span : 0;
    return from.value + rise * t + t * (1 - t) * (startBend * (1 - t) + endBend * t);
}

void ReadCurve(const Value& data, AnimationCurve& curve, ReadContext& context) {
    if (data.IsDictionary())
        FieldsOf<AnimationCurve>().ReadMembers(data, &curve, context);
    else if (data.IsList())
        curve.keys = FromValue<std::vector<CurveKey>>(data, context);
    else if (const std::optional<Ease> ease = TryParseEnum<Ease>(data.ToString()))
        curve = AnimationCurve::FromEase(*ease);
    else // Each part of a text such as "0 0, 0.5 1, 1 0" is a key.
        ReadCurve(Value(Split(data.ToString(), ",", SplitOptions::RemoveEmpty)), curve, context);

    if (!std::ranges::is_sorted(curve.keys, {}, &CurveKey::time))
        context.Fail("expected keys in order of time");
}

} // namespace

void CurveKey::Describe(Fields<CurveKey>& fields) {
    fields.Add("time", &CurveKey::time).Add("value", &CurveKey::value).Add("slope", &CurveKey::slope);
    fields.ReadWith(ReadShortForm);
}

AnimationCurve AnimationCurve::Linear(float startTime, float startValue, float endTime, float endValue) {
    return {{{startTime, startValue}, {endTime, endValue}}};
}

AnimationCurve AnimationCurve::FromEase(Ease ease) {
    constexpr int segments = 64;
    AnimationCurve curve;
    for (int i = 0; i <= segments; ++i) {
        const float t = static_cast<float>(i) / segments;
        curve.keys.push_back({t, Eased(ease, t)});
    }
    return curve;
}

float AnimationCurve::Evaluate(float time) const {
    if (keys.empty())
        return 0;
    const auto next = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (next == keys.begin())
        return keys.front().value;
    return next == keys.end() ? keys.back().value : Interpolate(*std::prev(next), *next, time);
}

void AnimationCurve::Describe(Fields<AnimationCurve>& fields) {
    fields.Add("keys", &AnimationCurve::keys).ReadWith(ReadCurve);
}

} // namespace Engine
