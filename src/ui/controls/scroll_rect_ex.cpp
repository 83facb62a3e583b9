#include "ui/controls/scroll_rect_ex.h"

#include "engine/input/dispatch.h"
#include "runtime/fields.h"

namespace Nuvo {

template <class Handler>
void ScrollRectEx::DoForParents(void (Handler::*hook)(const PointerEvent&), const PointerEvent& event) const {
    if constexpr (std::is_same_v<Handler, IDragHandler>) {
        if (parentDragHandler)
            return std::invoke(hook, *parentDragHandler, event);
    }
    for (Handle<SceneNode> node = Node().Parent(); node; node = node->Parent())
        Dispatch<Handler>(node, hook, event);
}

void ScrollRectEx::OnStart() {
    if (const Handle<SceneNode> origin = parentScrollRectObject ? parentScrollRectObject : Node().Parent())
        parentDragHandler = origin->GetComponentInParent<IDragHandler>();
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
    routeToParent = IsForParents<IDragHandler>(event.delta);
    if (routeToParent)
        DoForParents(&IDragHandler::OnBeginDrag, event);
    else
        ExtendedScrollRect::OnBeginDrag(event);
}

void ScrollRectEx::OnDrag(const PointerEvent& event) {
    if (routeToParent)
        DoForParents(&IDragHandler::OnDrag, event);
    else
        ExtendedScrollRect::OnDrag(event);
}

void ScrollRectEx::OnEndDrag(const PointerEvent& event) {
    if (std::exchange(routeToParent, false))
        DoForParents(&IDragHandler::OnEndDrag, event);
    else
        ExtendedScrollRect::OnEndDrag(event);
}

void ScrollRectEx::OnScroll(const PointerEvent& event) {
    // The wheel leaves `routeToParent` alone, or a drag in progress would never end for the view that began it.
    if (IsForParents<IScrollHandler>(event.scrollDelta))
        DoForParents(&IScrollHandler::OnScroll, event);
    else
        ExtendedScrollRect::OnScroll(event);
}

void ScrollRectEx::Describe(Fields<ScrollRectEx>& fields) {
    fields.Inherit<ExtendedScrollRect>().Add("outer", &ScrollRectEx::parentScrollRectObject);
}

} // namespace Nuvo
