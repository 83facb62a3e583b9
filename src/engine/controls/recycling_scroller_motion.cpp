#include "engine/canvas/canvas.h"
#include "engine/controls/recycling_scroller.h"
#include "engine/controls/scroll_view.h"
#include "engine/tween/tweens.h"
#include "runtime/numeric.h"

namespace Engine {
namespace {

constexpr float pageTurnSeconds = 0.25f;
/// How far the player must drag a page to turn to the next one, as a fraction of the page's size.
constexpr float pageTurnShare = 0.1f;

} // namespace

float RecyclingScroller::ScrollPosition() const {
    const float offset = View().Offset()[Axis()];
    return reverse ? ScrollSize() - offset : offset;
}

float RecyclingScroller::RestingPosition() const {
    return Clamp(ScrollPosition(), 0, ScrollSize());
}

void RecyclingScroller::SetScrollPosition(float position) {
    View().StopMovement();
    MoveTo(Clamp(position, 0, ScrollSize()));
    Refresh();
}

float RecyclingScroller::ScrollSize() const {
    return View().MaxOffset()[Axis()];
}

float RecyclingScroller::NormalizedScrollPosition() const {
    return ScrollSize() > 0 ? ScrollPosition() / ScrollSize() : 0;
}

void RecyclingScroller::MoveTo(float position) {
    Vector2 offset;
    offset[Axis()] = reverse ? ScrollSize() - position : position;
    View().SetOffset(offset);
}

void RecyclingScroller::JumpTo(int index, ScrollJump jump) {
    Canvas::UpdateLayouts();
    Completion<> onPreviousJumpComplete = StopJump();
    if (jump.ease && jump.seconds > 0) {
        onJumpComplete = std::exchange(jump.onComplete, {});
        const auto step = [this, index, jump, from = ScrollPosition()](float progress) {
            SetScrollPosition(std::lerp(from, PositionFor(index, jump), progress));
        };
        const ScrollJump immediateJump{
            .scrollerOffset = jump.scrollerOffset, .cellOffset = jump.cellOffset, .useSpacing = jump.useSpacing};
        const auto finish = [this, index, immediateJump] { JumpTo(index, immediateJump); };
        jumpTween = Tweens::Between(0.0f, 1.0f, jump.seconds, {this, step})
                        .WithEase(*jump.ease)
                        .InRealTime()
                        .OnComplete({this, finish});
    } else {
        SetScrollPosition(PositionFor(index, jump));
        // Moves the list again. With `dynamicSizing`, the line above has measured the rows at the target, which can
        // change their positions.
        if (dynamicSizing)
            SetScrollPosition(PositionFor(index, jump));
    }
    // The callbacks run last, because they may start another jump. An animated jump has moved its callback to
    // `onJumpComplete`. When it reaches its row, `finish` calls `JumpTo` again, which runs this callback.
    onPreviousJumpComplete.RunOnce();
    jump.onComplete.RunOnce();
}

/// Returns the scroll position at which the point `jump.cellOffset` of a row is at the point `jump.scrollerOffset` of
/// the viewport, or else the nearest possible position. Both points are fractions. Rows and viewport are both measured
/// from the end of the leading padding, so the padding isn't added.
float RecyclingScroller::PositionFor(int index, const ScrollJump& jump) const {
    if (CellCount() == 0)
        return 0;
    index = Clamp(index, 0, CellCount() - 1);
    const float spacingAroundRow = jump.useSpacing ? spacing : 0;
    const float targetPoint =
        CellPosition(index) - spacingAroundRow + jump.cellOffset * (CellSize(index) + 2 * spacingAroundRow);
    const float viewSizeWithoutPadding = ViewSize() - padding.Along(Axis());
    return Clamp(targetPoint - jump.scrollerOffset * viewSizeWithoutPadding, 0, ScrollSize());
}

/// Stops the movement that `JumpTo` has started. Returns the `onComplete` of this jump, which the caller must run.
Completion<> RecyclingScroller::StopJump() {
    std::exchange(jumpTween, {}).Kill();
    return std::exchange(onJumpComplete, {});
}

void RecyclingScroller::SettleOnPage() {
    if (!fullScreenCells || CellCount() == 0)
        return;
    const float direction = ScrollPosition() > positionAtGrab ? 1 : -1;
    // The page at this point of the viewport is chosen. With a `pageTurnShare` of 0.1, the point is at 0.9 or 0.1, near
    // the edge where the next page appears. So a short drag is enough to turn the page.
    const float decidingPoint = 0.5f + (0.5f - pageTurnShare) * direction;
    const int page = offsets.IndexAt(ScrollPosition() + ViewSize() * decidingPoint);
    JumpTo(page, {.ease = Ease::OutCubic, .seconds = pageTurnSeconds});
}

} // namespace Engine
