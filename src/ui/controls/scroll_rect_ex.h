#pragma once

#include "ui/controls/extended_scroll_rect.h"

namespace Nuvo {

/// A scroll view that can be inside another scroll view. If the player drags or turns the wheel along an axis on which
/// this view doesn't scroll, the outer view scrolls instead.
class ScrollRectEx : public ExtendedScrollRect {
public:
    void OnPotentialDrag(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;

    static void Describe(Fields<ScrollRectEx>& fields);

protected:
    void OnStart() override;

private:
    /// Whether `movement` is mainly along an axis on which this view doesn't scroll, and an ancestor can handle it.
    template <class Handler>
    bool IsForParents(Vector2 movement) const;

    /// Passes an event to the ancestors. A drag event goes only to `parentDragNode`, if there is one. Otherwise, all
    /// ancestors that handle this kind of event receive it.
    template <class Handler>
    void DoForParents(void (Handler::*method)(const PointerEvent&), const PointerEvent& event) const;

    /// `OnStart` searches from this node upwards for a node that handles drags, and stores it in `parentDragNode`. If
    /// `parentScrollRectObject` is null, the search begins at the parent of the component's own node.
    Handle<SceneNode> parentScrollRectObject;
    Handle<SceneNode> parentDragNode;
};

} // namespace Nuvo
