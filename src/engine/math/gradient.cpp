/*
 * Reads gradients and samples them. Colour and alpha have separate lists of keys, which may differ
 * in length and places, and `Evaluate` samples them one by one and joins the results. `Sample`
 * uses a binary search, so `ReadGradient` rejects keys that are out of order.
 */
#include "engine/math/gradient.h"

#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {
namespace {

// A key exactly at `time` counts as `from`. If two keys share a time, the value therefore jumps
// there, and the later key in the list applies from that time on.
template <class Key, class V>
V Sample(const std::vector<Key>& keys, V Key::* value, float time, V fallback) {
    if (keys.empty())
        return fallback;
    // Before the first key and after the last one, `from` and `to` are the same.
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    const Key& from = next == keys.begin() ? keys.front() : *std::prev(next);
    const Key& to = next == keys.end() ? keys.back() : *next;
    return from.*value + (to.*value - from.*value) * InverseLerp(from.time, to.time, time);
}

Gradient ParseStops(const std::string& text, ReadContext& context) {
    const std::vector<std::string> stops = Split(text, ",", SplitOptions::RemoveEmpty);
    // A new gradient has white, opaque keys at 0 and 1, which must not mix with the stops from the
    // text.
    Gradient gradient{.colorKeys = {}, .alphaKeys = {}};
    for (const std::string& stop : stops) {
        const std::vector<std::string> words = Split(stop, " ", SplitOptions::RemoveEmpty);
        // Spaces separate the place from the colour, so a colour written as "1 0 0" fails here.
        if (words.empty() || words.size() > 2)
            context.Fail("expected a colour, or a place and a colour");
        const auto index = static_cast<float>(gradient.colorKeys.size());
        // Three stops are at 0, 0.5 and 1 by default. Stops with their own place count too, so
        // "#F00, 0.2 #FF0, #00F" gives 0, 0.2 and 1.
        const float evenPlace = InverseLerp(0, stops.size() - 1.0f, index);
        const float place = words.size() == 2 ? FromValue<float>(words[0], context) : evenPlace;
        const Color color = FromValue<Color>(words.back(), context);
        gradient.colorKeys.push_back({color.WithAlpha(1), place});
        gradient.alphaKeys.push_back({color.a, place});
    }
    return gradient;
}

void ReadGradient(const Value& data, Gradient& gradient, ReadContext& context) {
    if (data.IsText())
        gradient = ParseStops(data.AsText(), context);
    else
        FieldsOf<Gradient>().ReadMembers(data, &gradient, context);

    // Equal times pass this check, so a text can describe a hard edge with two stops at one place.
    if (!std::ranges::is_sorted(gradient.colorKeys, {}, &Gradient::ColorKey::time) ||
        !std::ranges::is_sorted(gradient.alphaKeys, {}, &Gradient::AlphaKey::time))
        context.Fail("expected keys in order of time");
}

} // namespace

void Gradient::ColorKey::Describe(Fields<ColorKey>& fields) {
    fields.Add("color", &ColorKey::color).Add("time", &ColorKey::time);
}

void Gradient::AlphaKey::Describe(Fields<AlphaKey>& fields) {
    fields.Add("alpha", &AlphaKey::alpha).Add("time", &AlphaKey::time);
}

Color Gradient::Evaluate(float time) const {
    return Sample(colorKeys, &ColorKey::color, time, Color::White())
        .WithAlpha(Sample(alphaKeys, &AlphaKey::alpha, time, 1.0f));
}

void Gradient::Describe(Fields<Gradient>& fields) {
    fields.Add("colorKeys", &Gradient::colorKeys).Add("alphaKeys", &Gradient::alphaKeys).ReadWith(ReadGradient);
}

} // namespace Engine
