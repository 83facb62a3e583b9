/*
 * Converts one world position twice: into a spot inside the parent view for the bubble itself, and
 * into a value along the bubble's edge for its arrow. The static functions only compute, so a
 * caller can use them before the bubble exists. The position then arrives again through the view's
 * arguments, and `PlaceArrow` reads it when a show transition is about to start.
 */
#include "game/common/ui/bubble_popover_widget_populator.h"

#include "engine/canvas/rect_transform.h"
#include "engine/controls/scrollbar.h"
#include "engine/data/type_registry.h"
#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Pellory {

Vector2 BubblePopoverWidgetPopulator::GetPositionAsChildView(const ViewController& parent, Vector3 worldPosition,
                                                             const RectTransform& bounds) {
    // Corners 0 and 2 lie diagonally opposite each other, so these two are enough to describe the
    // box.
    const std::array<Vector3, 4> corners = bounds.WorldCorners();
    const Vector3 min = parent.Node().InverseTransformPoint(corners[0]);
    const Vector3 max = parent.Node().InverseTransformPoint(corners[2]);
    return GetPositionAsChildView(parent, worldPosition, {min.x, min.y}, {max.x, max.y});
}

Vector2 BubblePopoverWidgetPopulator::GetPositionAsChildView(const ViewController& parent, Vector3 worldPosition,
                                                             Vector2 min, Vector2 max) {
    const Vector3 local = parent.Node().InverseTransformPoint(worldPosition);
    // Each axis is limited separately. With a box from (-100, -50) to (100, 50), a local position
    // of (130, 20) becomes (100, 20).
    return {Clamp(local.x, min.x, max.x), Clamp(local.y, min.y, max.y)};
}

void BubblePopoverWidgetPopulator::Describe(Fields<BubblePopoverWidgetPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("arrowTrack", &BubblePopoverWidgetPopulator::arrowTrack);
}

void BubblePopoverWidgetPopulator::RuntimeInitialize() {
    if (!arrowTrack)
        arrowTrack = GetComponentInChildren<Scrollbar>(Inactive::Include);
    GetViewController()->AddWillTransitionEventListener({this, &BubblePopoverWidgetPopulator::PlaceArrow});
}

void BubblePopoverWidgetPopulator::RuntimeSetup(const ListRef& args) {
    ReadArguments(args, targetWorldPosition);
}

void BubblePopoverWidgetPopulator::PlaceArrow(TransitionType transition) {
    if (!IsShowTransition(transition))
        return;
    // A layout could set the width of the track, so this runs it first.
    if (!isLayoutBuilt)
        LayoutRebuilder::ForceRebuild(GetViewController()->TransitionTransform());
    isLayoutBuilt = true;
    const RectTransform& track = arrowTrack->GetRectTransform();
    // This offset counts from the pivot, but the scroll bar needs a share of the width counted
    // from the left edge. With a width of 200, a pivot of 0.5 and a target 40 to the right of the
    // pivot, `targetFromLeft` is 100 + 40 = 140, and the value is 0.7.
    const float targetFromPivot = track.Node().InverseTransformPoint(targetWorldPosition).x;
    const float targetFromLeft = track.Pivot().x * track.Width() + targetFromPivot;
    // The arrow is the handle of this scrollbar.
    arrowTrack->SetValue(InverseLerp(0, track.Width(), targetFromLeft));
}

const Registration bubblePopoverWidgetPopulator([](TypeRegistry& types) { types.Add<BubblePopoverWidgetPopulator>(); });

} // namespace Pellory
