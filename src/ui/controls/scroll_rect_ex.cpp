#include "ui/controls/scroll_rect_ex.h"

#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "runtime/fields.h"

namespace Nuvo {

template <class Handler>
void ScrollRectEx::DoForParents(void (Handler::*hook)(const PointerEvent&), const PointerEvent& event) const {
    if constexpr (std::is_same_v<Handler, IDragHandler>) {
        if (parentDragNode)
            return Dispatch<Handler>(parentDragNode, hook, event);
    }
    for (Handle<SceneNode> node = Node().Parent(); node; node = node->Parent())
        Dispatch<Handler>(node, hook, event);
}

void ScrollRectEx::OnStart() {
    parentDragNode = FindHandlerNode<IDragHandler>(parentScrollRectObject ? parentScrollRectObject : Node().Parent());
}

template <class Handler>
bool ScrollRectEx::IsForParents(Vector2 movement) const {
    const float lead = std::abs(movement.x) - std::abs(movement.y);
    const bool isAcross = (!horizontal && lead > 0) || (!vertical && lead < 0);
    return isAcross && FindHandlerNode<Handler>(Node().Parent());
}

void ScrollRectEx::OnPotentialDrag(const PointerEvent& event) {
    DoForParents(&IDragHandler::OnPotentialDrag, event);
    ExtendedScrollRect::OnPotentialDrag(event);
}

void ScrollRectEx::OnBeginDrag(const PointerEvent& event) {
    if (!IsForParents<IDragHandler>(event.delta))
        return ExtendedScrollRect::OnBeginDrag(event);
    // Hands the drag over to the outer view, which then receives the other events of this drag directly. This view
    // can't pass them on reliably: if the outer view is a list, it may remove the cell with this view during the drag.
    // The outer view would then never learn that the drag has ended.
    EventSystem::HandOverDrag(event, parentDragNode ? parentDragNode : FindHandlerNode<IDragHandler>(Node().Parent()));
}

void ScrollRectEx::OnScroll(const PointerEvent& event) {
    if (IsForParents<IScrollHandler>(event.scrollDelta))
        DoForParents(&IScrollHandler::OnScroll, event);
    else
        ExtendedScrollRect::OnScroll(event);
}

void ScrollRectEx::Describe(Fields<ScrollRectEx>& fields) {
    fields.Inherit<ExtendedScrollRect>().Add("outer", &ScrollRectEx::parentScrollRectObject);
}

} // namespace Nuvo
