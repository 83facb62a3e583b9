#include "ui/controls/extended_scroll_rect.h"

#include "engine/controls/scrollbar.h"
#include "engine/layout/layout_element.h"
#include "engine/layout/layout_rebuilder.h"
#include "engine/tween/tweens.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

namespace Nuvo {
namespace {

constexpr float heightTolerance = 0.01f;

/// Returns the position of a point of `target`, measured from the bottom left corner of `frame`. `targetAnchor` gives
/// the point in fractions of the target's size.
Vector2 AnchorPointWithin(const RectTransform& frame, const RectTransform& target, Vector2 targetAnchor) {
    const Vector2 local = target.LocalRect().Min() + target.Size().Scaled(targetAnchor);
    const Vector3 world = target.Node().TransformPoint(Vector3::FromXY(local));
    return frame.Node().InverseTransformPoint(world).XY() - frame.LocalRect().Min();
}

void SetShown(const Handle<Scrollbar>& scrollbar, bool isShown) {
    if (scrollbar)
        scrollbar->Node().SetActive(isShown);
}

} // namespace

void ExtendedScrollRect::ScrollToAndDo(const Handle<RectTransform>& target, Vector2 targetAnchor, bool immediate,
                                       Callback<> callback, float scrollTime) {
    if (!target)
        return;
    if (!immediate) {
        StartRoutine(ScrollAfterLayout(target, targetAnchor, std::move(callback), scrollTime));
        return;
    }
    const Vector2 position = GetNormalizedContentPosition(*target, targetAnchor);
    if (horizontal)
        SetNormalizedPositionAlong(/*axis=*/0, position.x);
    if (vertical)
        SetNormalizedPositionAlong(/*axis=*/1, position.y);
    callback.InvokeIfSet();
}

Routine ExtendedScrollRect::ScrollAfterLayout(Handle<RectTransform> target, Vector2 targetAnchor, Callback<> callback,
                                              float scrollTime) {
    co_await EndOfFrame();
    if (!target)
        co_return;
    // Moves the point `targetAnchor` of the target to the same point of the viewport, as far as the content allows.
    scrollAnimation = Tweens::Property(*this, &ScrollView::NormalizedPosition, &ScrollView::SetNormalizedPosition,
                                       GetNormalizedContentPosition(*target, targetAnchor), scrollTime);
    if (callback)
        scrollAnimation.OnComplete(std::move(callback));
}

Vector2 ExtendedScrollRect::GetNormalizedContentPosition(const RectTransform& target, Vector2 targetAnchor) const {
    // Returns the scroll position at which the anchor points of the target and the viewport are at the same place, as
    // far as the content allows. With the anchor (0.5, 0.5), for example, the target is in the middle of the viewport.
    const Vector2 scrolledDistance =
        AnchorPointWithin(*Content(), target, targetAnchor) - Viewport().Size().Scaled(targetAnchor);
    const Vector2 scrollRange = Content()->Size() - Viewport().Size();
    // Along an axis on which the content fits into the viewport, it isn't scrolled. Its position is then 0 for x, and 1
    // for y.
    return {scrollRange.x > 0 ? Clamp01(scrolledDistance.x / scrollRange.x) : 0,
            scrollRange.y > 0 ? Clamp01(scrolledDistance.y / scrollRange.y) : 1};
}

Vector2 ExtendedScrollRect::GetTargetNormalizedPosition(const RectTransform& target, Vector2 targetAnchor) const {
    const Vector2 point = AnchorPointWithin(Viewport(), target, targetAnchor);
    return {point.x / Viewport().Width(), point.y / Viewport().Height()};
}

Routine ExtendedScrollRect::UpdateScrollabilityAfterLayout() {
    co_await EndOfFrame();
    horizontal = canScrollHorizontal && Content()->Width() > Viewport().Width();
    vertical = canScrollVertical && Content()->Height() > Viewport().Height();
    // Returns to the beginning of the content if the player can't scroll at all.
    if (!horizontal && !vertical)
        SetNormalizedPosition({0, 1});
    SetShown(HorizontalScrollbar(), horizontal);
    SetShown(VerticalScrollbar(), vertical);
}

void ExtendedScrollRect::OnScroll(const PointerEvent& event) {
    scrollAnimation.Kill();
    ScrollView::OnScroll(event);
}

LayoutSizes ExtendedScrollRect::Measure(int axis) {
    // Asks for no size itself. But the same layout may use the height that `SyncViewportHeight` sets.
    if (axis == 1)
        SyncViewportHeight();
    return {};
}

void ExtendedScrollRect::OnCreate() {
    ScrollView::OnCreate();
    canScrollHorizontal = horizontal;
    canScrollVertical = vertical;
}

void ExtendedScrollRect::OnLateUpdate() {
    SyncViewportHeight();
    ScrollView::OnLateUpdate();
}

void ExtendedScrollRect::SyncViewportHeight() {
    if (!syncViewportHeightWithContent || !Content() || !viewportLayoutElement)
        return;
    const float height = LayoutRebuilder::SizesOf(*Content(), 1).preferred;
    if (std::abs(viewportLayoutElement->PreferredHeight() - height) > heightTolerance)
        viewportLayoutElement->SetPreferredHeight(height);
}

void ExtendedScrollRect::Describe(Fields<ExtendedScrollRect>& fields) {
    fields.Inherit<ScrollView>()
        .Add("syncHeight", &ExtendedScrollRect::syncViewportHeightWithContent)
        .Add("viewportLayout", &ExtendedScrollRect::viewportLayoutElement);
}

} // namespace Nuvo
