#include "engine/canvas/rect_transform.h"
#include "runtime/fields.h"

namespace Engine {
namespace {

/// Returns the rectangle between the two anchors of a preset, in fractions of the parent's size.
Rect AnchorsOf(AnchorPreset preset) {
    // Each rectangle consists of x, y, width and height.
    switch (preset) {
    case AnchorPreset::TopLeft: return {0, 1, 0, 0};
    case AnchorPreset::Top: return {0.5f, 1, 0, 0};
    case AnchorPreset::TopRight: return {1, 1, 0, 0};
    case AnchorPreset::Left: return {0, 0.5f, 0, 0};
    case AnchorPreset::Center: return {0.5f, 0.5f, 0, 0};
    case AnchorPreset::Right: return {1, 0.5f, 0, 0};
    case AnchorPreset::BottomLeft: return {0, 0, 0, 0};
    case AnchorPreset::Bottom: return {0.5f, 0, 0, 0};
    case AnchorPreset::BottomRight: return {1, 0, 0, 0};
    case AnchorPreset::StretchTop: return {0, 1, 1, 0};
    case AnchorPreset::StretchX: return {0, 0.5f, 1, 0};
    case AnchorPreset::StretchBottom: return {0, 0, 1, 0};
    case AnchorPreset::StretchLeft: return {0, 0, 0, 1};
    case AnchorPreset::StretchY: return {0.5f, 0, 0, 1};
    case AnchorPreset::StretchRight: return {1, 0, 0, 1};
    case AnchorPreset::Stretch: return {0, 0, 1, 1};
    }
    return {};
}

} // namespace

struct RectTransform::Shorthand {
    std::optional<AnchorPreset> anchor;
    std::optional<Vector2> pivot;
    std::optional<Vector2> size;
    std::optional<float> width;
    std::optional<float> height;
    std::optional<RectOffset> inset;
    std::optional<Vector2> offset;
};

void RectTransform::SetAnchors(AnchorPreset preset) {
    const Rect span = AnchorsOf(preset);
    pivot = span.Center();
    // Along a stretched axis, the rectangle fills its parent.
    for (const int axis : {0, 1}) {
        if (span.Size()[axis] > 0)
            sizeDelta[axis] = anchoredPosition[axis] = 0;
    }
    SetAnchors(span.Min(), span.Max());
}

void RectTransform::ApplyShorthand() {
    const Shorthand& keys = *shorthand;
    if (keys.anchor)
        SetAnchors(*keys.anchor);
    pivot = keys.pivot.value_or(pivot);
    sizeDelta = keys.size.value_or(sizeDelta);
    sizeDelta = {keys.width.value_or(sizeDelta.x), keys.height.value_or(sizeDelta.y)};
    // This function runs again after each short key, so it must not add the offset to its earlier result.
    if (keys.inset || keys.offset)
        anchoredPosition = {};
    if (keys.inset)
        ApplyInset(*keys.inset);
    SetAnchoredPosition(anchoredPosition + keys.offset.value_or(Vector2()));
}

/// Places the rectangle within its parent. `inset` has the distance from each side of the parent. Distances from sides
/// to which the rectangle isn't anchored are ignored.
void RectTransform::ApplyInset(const RectOffset& inset) {
    const Vector2 near{inset.left, inset.bottom};
    const Vector2 far{inset.right, inset.top};
    for (const int axis : {0, 1}) {
        const bool isStretched = anchorMin[axis] != anchorMax[axis];
        // `sizeDelta` is the difference between the rectangle's size and the distance of its anchors.
        if (isStretched)
            sizeDelta[axis] = -near[axis] - far[axis];
        // With a pivot of 0.25, `anchoredPosition` is measured from a quarter of the way between the anchors. So their
        // distance doesn't count here.
        if (isStretched || anchorMin[axis] == 0)
            anchoredPosition[axis] = near[axis] + sizeDelta[axis] * pivot[axis];
        else if (anchorMin[axis] == 1)
            anchoredPosition[axis] = -far[axis] - sizeDelta[axis] * (1 - pivot[axis]);
    }
}

/// Lets data files set a field of `Shorthand`. `shorthandField` is a pointer to this field, such as `&Shorthand::size`.
template <auto shorthandField, bool isPivot>
void RectTransform::AddShorthand(Fields<RectTransform>& fields, std::string_view key) {
    using OptionalValue = std::remove_cvref_t<decltype(Shorthand().*shorthandField)>;
    const auto get = [](const RectTransform& rect) -> OptionalValue {
        // When a rectangle is copied, only "pivot" needs a value here. The other keys, such as "size", are
        // abbreviations, and their full keys, such as "sizeDelta", are copied instead.
        if constexpr (isPivot)
            return rect.pivot;
        return std::nullopt;
    };
    fields.Property(key, get, [](RectTransform& rect, OptionalValue value) {
        if (!value)
            return;
        if (!rect.shorthand)
            rect.shorthand = std::make_shared<Shorthand>();
        (*rect.shorthand).*shorthandField = value;
        rect.ApplyShorthand();
    });
}

void RectTransform::Describe(Fields<RectTransform>& fields) {
    fields.Property("anchorMin", &RectTransform::AnchorMin, &RectTransform::SetAnchorMin)
        .Property("anchorMax", &RectTransform::AnchorMax, &RectTransform::SetAnchorMax)
        .Property("anchoredPosition", &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition)
        .Property("sizeDelta", &RectTransform::SizeDelta, &RectTransform::SetSizeDelta);
    AddShorthand<&Shorthand::anchor>(fields, "anchor");
    AddShorthand<&Shorthand::pivot, /*isPivot=*/true>(fields, "pivot");
    AddShorthand<&Shorthand::size>(fields, "size");
    AddShorthand<&Shorthand::width>(fields, "width");
    AddShorthand<&Shorthand::height>(fields, "height");
    AddShorthand<&Shorthand::inset>(fields, "inset");
    AddShorthand<&Shorthand::offset>(fields, "offset");
}

} // namespace Engine
