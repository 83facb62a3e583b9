#pragma once

#include "engine/controls/scroll_view.h"
#include "engine/tween/tween.h"

namespace Engine {
class LayoutElement;
} // namespace Engine

namespace Nuvo {

/// A scroll view that can bring something inside it into view, stop scrolling content that fits, and
/// ask for the height of its content. A focus is a point in fractions of a rectangle, from the bottom left.
class ExtendedScrollRect : public ScrollView, public ILayoutElement {
public:
    static constexpr Vector2 middle{0.5f, 0.5f};
    static constexpr float defaultScrollTime = 0.3f;

    /// Puts the focus of `target` at the same place of the viewport. An animation begins at the end of
    /// the frame, and the wheel ends it without the callback. Nothing happens without a target.
    void ScrollToAndDo(const Handle<RectTransform>& target, Vector2 focus, bool immediate, Callback<> callback,
                       float scrollTime = defaultScrollTime);
    void ScrollTo(const Handle<RectTransform>& target, Vector2 focus = middle, bool immediate = false) {
        ScrollToAndDo(target, focus, immediate, nullptr);
    }

    /// The scroll position that does so, as nearly as the content's ends allow.
    Vector2 GetNormalizedContentPosition(const RectTransform& target, Vector2 focus) const;
    /// Where the focus of `target` is now, in fractions of the viewport.
    Vector2 GetTargetNormalizedPosition(const RectTransform& target, Vector2 focus) const;

    /// At the end of the frame, allows scrolling only along those of its first axes that the content overflows.
    void UpdateScrollability() { StartRoutine(UpdateScrollabilityAfterLayout()); }

    void OnScroll(const PointerEvent& event) override;
    LayoutSizes Measure(int axis) override;

    static void Describe(Fields<ExtendedScrollRect>& fields);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Routine SnapAfterLayout(Handle<RectTransform> target, Vector2 focus, Callback<> callback, float scrollTime);
    Routine UpdateScrollabilityAfterLayout();
    void SyncViewportHeight();

    bool syncViewportHeightWithContent = false;
    Handle<LayoutElement> viewportLayoutElement;
    bool canScrollHorizontal = false;
    bool canScrollVertical = false;
    Tween snapTween;
};

} // namespace Nuvo
