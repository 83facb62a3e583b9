/*
 * Starts tweens for the layout, transparency and colour of canvas objects and materials. Each
 * function passes a getter and a setter to `Property`, which reads the first value when the tween
 * starts and then writes a mixed value for each progress. Where no pair of methods fits, small
 * lambdas take their place.
 */
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/rect_transform.h"
#include "engine/render/material.h"
#include "engine/tween/tweens.h"

namespace Engine {
namespace {

Tween MoveAnchoredAxis(RectTransform& rect, int axis, float to, float seconds) {
    const auto get = [axis](const RectTransform& moved) { return moved.AnchoredPosition()[axis]; };
    // Reads the position again in each step and replaces one coordinate. So a tween for x and
    // another for y can run on the same object at the same time.
    const auto set = [axis](RectTransform& moved, float value) {
        Vector2 position = moved.AnchoredPosition();
        position[axis] = value;
        moved.SetAnchoredPosition(position);
    };
    return Tweens::Property(rect, get, set, to, seconds);
}

} // namespace

Tween Tweens::MoveAnchored(RectTransform& rect, Vector2 to, float seconds) {
    return Property(rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, to, seconds);
}

Tween Tweens::MoveAnchoredX(RectTransform& rect, float to, float seconds) {
    return MoveAnchoredAxis(rect, 0, to, seconds);
}

Tween Tweens::MoveAnchoredY(RectTransform& rect, float to, float seconds) {
    return MoveAnchoredAxis(rect, 1, to, seconds);
}

// `sizeDelta` is the final value of the property, not an amount that is added to it.
Tween Tweens::Resize(RectTransform& rect, Vector2 sizeDelta, float seconds) {
    return Property(rect, &RectTransform::SizeDelta, &RectTransform::SetSizeDelta, sizeDelta, seconds);
}

Tween Tweens::Fade(CanvasGroup& group, float alpha, float seconds) {
    return Property(group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, alpha, seconds);
}

Tween Tweens::Fade(Graphic& graphic, float alpha, float seconds) {
    return Property(graphic, &Graphic::Alpha, &Graphic::SetAlpha, alpha, seconds);
}

Tween Tweens::Recolor(Graphic& graphic, Color to, float seconds) {
    return Property(graphic, &Graphic::GetColor, &Graphic::SetColor, to, seconds);
}

Tween Tweens::Recolor(Material& material, Color to, float seconds) {
    const auto get = [](const Material& changed) { return changed.GetColor(); };
    // `Property` passes only the new value to the setter, but this `SetColor` also needs to know
    // which property to change.
    const auto set = [](Material& changed, Color value) { changed.SetColor(Material::colorProperty, value); };
    return Property(material, get, set, to, seconds);
}

} // namespace Engine
