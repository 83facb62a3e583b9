#pragma once

#include "ui/controls/extended_scroll_rect.h"

namespace Nuvo {

/// A scroll view that may stand inside another: what moves across its own axis goes to the outer one.
class ScrollRectEx : public ExtendedScrollRect {
public:
    void OnPotentialDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

    static void Describe(Fields<ScrollRectEx>& fields);

protected:
    void OnStart() override;

private:
    /// Whether it moves across the axis of this view, and something above it can use that.
    template <class Handler>
    bool IsForParents(Vector2 movement) const;

    /// For a drag, the handlers found at the start if there are any; otherwise every handler above it.
    template <class Handler>
    void DoForParents(void (Handler::*hook)(const PointerEvent&), const PointerEvent& event) const;

    /// Where the search for those handlers begins; by default at its parent.
    Handle<SceneNode> parentScrollRectObject;
    Handle<SceneNode> parentDragNode;
};

} // namespace Nuvo
