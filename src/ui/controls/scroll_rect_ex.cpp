#include "ui/controls/scroll_rect_ex.h"

#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "runtime/fields.h"

namespace Nuvo {

template <class Handler>
void ScrollRectEx::DoForParents(void (Handler::*method)(const PointerEvent&), const PointerEvent& event) const {
    if constexpr (std::is_same_v<Handler, IDragHandler>) {
        if (parentDragNode)
            return Dispatch<Handler>(parentDragNode, method, event);
    }
    for (Handle<SceneNode> node = Node().Parent(); node; node = node->Parent())
        Dispatch<Handler>(node, method, event);
}

void ScrollRectEx::OnStart() {
    parentDragNode = FindHandlerNode<IDragHandler>(parentScrollRectObject ? parentScrollRectObject : Node().Parent());
}

template <class Handler>
bool ScrollRectEx::IsForParents(Vector2 movement) const {
    const bool isMostlyHorizontal = std::abs(movement.x) > std::abs(movement.y);
    const bool isMostlyVertical = std::abs(movement.x) < std::abs(movement.y);
    const bool cannotScrollThisWay = (isMostlyHorizontal && !horizontal) || (isMostlyVertical && !vertical);
    return cannotScrollThisWay && FindHandlerNode<Handler>(Node().Parent());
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
