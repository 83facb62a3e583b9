/*
 * Supplies the motions that `TweenedTransitionAction::Invoke` plays. Each `CreateMotion` returns a
 * function that applies a visibility, from 0 for hidden to 1 for shown, to the view. `Invoke` ends
 * earlier tweens of the same object before it asks for the motion, because the slides take the
 * current position as their home.
 */
#include "ui/transitions/transition_actions.h"

#include "engine/canvas/canvas_group.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"
#include "ui/views/view_controller.h"

namespace Nuvo {
namespace {

constexpr float hiddenScale = 0.01f;

Vector2 DirectionOf(ScreenEdge edge) {
    // The entries follow the order of `ScreenEdge`: left, right, top, bottom. A change to that
    // enum must be repeated here.
    static constexpr std::array<Vector2, 4> directions{{{-1, 0}, {1, 0}, {0, 1}, {0, -1}}};
    return directions.at(static_cast<size_t>(edge));
}

/// Returns a function that moves the rectangle. Its argument is the progress: at 1, the rectangle is where it is now,
/// and at 0, it is `travel` away from there.
Callback<void(float)> Slide(RectTransform& rect, Vector2 travel) {
    const Vector2 home = rect.AnchoredPosition();
    return {&rect,
            [&rect, home, travel](float visibility) { rect.SetAnchoredPosition(home + travel * (1 - visibility)); }};
}

} // namespace

// Fades target the canvas group instead of the node, so a fade and a transition that moves the
// node don't end each other.
const Object& TransitionActionAlpha::AnimatedObject(ViewController& view) const {
    return view.RootCanvasGroup();
}

auto TransitionActionAlpha::CreateMotion(TransitionType, ViewController& view, Rect) const -> Motion {
    CanvasGroup& group = view.RootCanvasGroup();
    // An easing with overshoot can pass values outside 0 to 1, and the clamp keeps the alpha
    // valid: 1.05 becomes 1.
    return {.setVisibility = {&group, [&group](float visibility) { group.SetAlpha(Clamp01(visibility)); }}};
}

auto TransitionActionScale::CreateMotion(TransitionType, ViewController& view, Rect) const -> Motion {
    SceneNode& node = view.TransitionTransform().Node();
    // The scale is `hiddenScale` at the visibility 0, and 1 at the visibility 1.
    const auto showScaled = [&node](float visibility) {
        const float scale = visibility + hiddenScale * (1 - visibility);
        node.SetLocalScale({scale, scale, 1});
    };
    return {.setVisibility = {&node, showScaled}};
}

auto TransitionActionSlide::CreateMotion(TransitionType type, ViewController& view, Rect area) const -> Motion {
    // With an area 1000 wide, a presented view starts 1000 to the right, and a covered view ends
    // 1000 to the left.
    const bool isTopView = type == TransitionType::Present || type == TransitionType::Dismiss;
    return {.setVisibility = Slide(view.TransitionTransform(), {isTopView ? area.width : -area.width, 0}),
            .returnsAfterHiding = true};
}

auto TransitionActionEdge::CreateMotion(TransitionType, ViewController& view, Rect) const -> Motion {
    RectTransform& rect = view.TransitionTransform();
    const Vector2 direction = DirectionOf(edge);
    // One component of the direction is 0, so only the width or only the height counts. `abs`
    // removes the sign, which `direction` brings back below: for the bottom edge, a height of 800
    // and a buffer of 1.1 give 880 and a travel of {0, -880}.
    const float distance = std::abs((direction.x * rect.Width() + direction.y * rect.Height()) * offScreenBuffer);
    return {.setVisibility = Slide(rect, direction * distance), .returnsAfterHiding = true};
}

void TransitionActionEdge::Describe(Fields<TransitionActionEdge>& fields) {
    fields.Inherit<TweenedTransitionAction>()
        .Add("edge", &TransitionActionEdge::edge)
        .Add("offScreenBuffer", &TransitionActionEdge::offScreenBuffer);
}

} // namespace Nuvo
