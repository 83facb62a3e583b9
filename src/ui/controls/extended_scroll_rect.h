#pragma once

#include "engine/controls/scroll_view.h"
#include "engine/tween/tween.h"

namespace Engine {
class LayoutElement;
} // namespace Engine

namespace Nuvo {

/// A scroll view that can scroll to an element of its content. In its functions, `targetAnchor` chooses a point of that
/// element: {0, 0} is the element's bottom left corner, and {1, 1} its top right corner.
class ExtendedScrollRect : public ScrollView, public ILayoutElement {
public:
    static constexpr Vector2 middle{0.5f, 0.5f};
    static constexpr float defaultScrollTime = 0.3f;

    /// Scrolls to `target`, as far as possible, and then runs `callback`. If `targetAnchor` is `middle`, the target
    /// comes to the middle of the viewport. If it is {0, 1}, the target comes to the top left corner.
    ///
    /// If `immediate` is false, the scrolling is animated. The player can stop the animation with the mouse wheel, and
    /// `callback` then doesn't run.
    void ScrollToAndDo(const Handle<RectTransform>& target, Vector2 targetAnchor, bool immediate, Callback<> callback,
                       float scrollTime = defaultScrollTime);
    void ScrollTo(const Handle<RectTransform>& target, Vector2 targetAnchor = middle, bool immediate = false) {
        ScrollToAndDo(target, targetAnchor, immediate, /*callback=*/nullptr);
    }

    /// Returns the scroll position to which `ScrollToAndDo` would scroll.
    Vector2 GetNormalizedContentPosition(const RectTransform& target, Vector2 targetAnchor) const;
    /// Returns where a point of the target is in the viewport now. {0, 0} is the bottom left corner of the viewport,
    /// and {1, 1} the top right one. `targetAnchor` chooses the point in the same way: {0.5, 0.5} is the middle of the
    /// target.
    Vector2 GetTargetNormalizedPosition(const RectTransform& target, Vector2 targetAnchor) const;

    /// Lets the player scroll only along the axes on which the content is larger than the viewport. This takes effect
    /// at the end of the frame. An axis that was disabled from the start stays disabled.
    void UpdateScrollability() { StartRoutine(UpdateScrollabilityAfterLayout()); }

    void OnScroll(const PointerEvent& event) override;
    LayoutSizes Measure(int axis) override;

    static void Describe(Fields<ExtendedScrollRect>& fields);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Routine ScrollAfterLayout(Handle<RectTransform> target, Vector2 targetAnchor, Callback<> callback,
                              float scrollTime);
    Routine UpdateScrollabilityAfterLayout();
    void SyncViewportHeight();

    bool syncViewportHeightWithContent = false;
    Handle<LayoutElement> viewportLayoutElement;
    bool canScrollHorizontal = false;
    bool canScrollVertical = false;
    Tween scrollAnimation;
};

} // namespace Nuvo
