#include "engine/input/pointer_tracker.h"

#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/input/tap_guard.h"
#include "engine/render/screen.h"

namespace Engine {
namespace {

constexpr double doubleClickSeconds = 0.35;

} // namespace

void PointerTracker::Follow(const Pointer& pointer) {
    const bool isResting = pointer.phase == PointerPhase::Hovering && pointer.position == event.position;
    const bool hasScreenChanged =
        std::exchange(screenVersionAtLastHit, Screen::PictureVersion()) != Screen::PictureVersion();
    // If the screen has changed, something else may be under the resting pointer now.
    if (isResting && !hasScreenChanged)
        return;

    event.pointerId = pointer.id;
    event.position = pointer.position;
    event.delta = pointer.delta;
    event.hit = EventSystem::HitAt(pointer.position);
    Hover(event.hit.node);

    if (pointer.phase == PointerPhase::Began)
        Press();
    else if (pointer.phase != PointerPhase::Hovering && pointer.delta != Vector2())
        Move();
    if (pointer.phase == PointerPhase::Ended || pointer.phase == PointerPhase::Cancelled)
        Release(pointer.phase == PointerPhase::Ended);
}

void PointerTracker::HandOverDrag(Handle<SceneNode> node) {
    draggableNode = std::move(node);
    Dispatch<IDragHandler>(draggableNode, &IDragHandler::OnBeginDrag, event);
}

void PointerTracker::Hover(const Handle<SceneNode>& node) {
    std::vector<Handle<SceneNode>> nodesUnderPointer;
    for (Handle<SceneNode> each = node; each; each = each->Parent())
        nodesUnderPointer.push_back(each);

    const std::vector<Handle<SceneNode>> previouslyHovered = std::exchange(hoveredNodes, nodesUnderPointer);
    for (const Handle<SceneNode>& each : previouslyHovered) {
        if (std::ranges::count(nodesUnderPointer, each) == 0)
            Dispatch<IHoverHandler>(each, &IHoverHandler::OnPointerExit, event);
    }
    for (const Handle<SceneNode>& each : nodesUnderPointer) {
        if (std::ranges::count(previouslyHovered, each) == 0)
            Dispatch<IHoverHandler>(each, &IHoverHandler::OnPointerEnter, event);
    }
}

void PointerTracker::Press() {
    CountClick();
    event.pressPosition = event.position;
    event.pressHit = event.hit;
    // A press on anything else ends the selection.
    if (FindHandlerNode<ISelectHandler>(event.hit.node) != EventSystem::Selected())
        EventSystem::SetSelected(nullptr);

    clickableNode = FindHandlerNode<IClickHandler>(event.hit.node);
    if (EventSystem::TheTapGuard().IsHastyTap(clickableNode, event.position)) {
        clickableNode = nullptr;
    } else {
        pressedNode = FindHandlerNode<IPressHandler>(event.hit.node);
        EventSystem::TheTapGuard().OnPress(event.position);
    }
    // Even a hasty press can become a drag, because scrolling a list by accident does no harm.
    draggableNode = FindHandlerNode<IDragHandler>(event.hit.node);
    Dispatch<IPressHandler>(pressedNode, &IPressHandler::OnPointerDown, event);
    Dispatch<IDragHandler>(draggableNode, &IDragHandler::OnPotentialDrag, event);
}

void PointerTracker::CountClick() {
    const double previousPressTime = std::exchange(pressTime, Time::UnscaledTime());
    const bool isSoon = pressTime - previousPressTime < doubleClickSeconds;
    const bool isNear = Vector2::Distance(event.position, event.pressPosition) < EventSystem::DragThreshold();
    event.clickCount = isSoon && isNear ? event.clickCount + 1 : 1;
}

void PointerTracker::Move() {
    if (!draggableNode)
        return;
    if (!event.isDragging) {
        if (!IsDragDue())
            return;
        event.isDragging = true;
        // Taps on controls that have just appeared under the finger are rejected. But the player sees how a drag moves
        // controls there, so taps on these are allowed.
        EventSystem::TheTapGuard().AllowTapsNearLastPress();
        Dispatch<IDragHandler>(draggableNode, &IDragHandler::OnBeginDrag, event);
        // A press that has become a drag of another node, such as a list, can no longer be a click.
        if (pressedNode != draggableNode) {
            clickableNode = nullptr;
            Dispatch<IPressHandler>(std::exchange(pressedNode, nullptr), &IPressHandler::OnPointerUp, event);
        }
    }
    Dispatch<IDragHandler>(draggableNode, &IDragHandler::OnDrag, event);
}

bool PointerTracker::IsDragDue() const {
    const Handle<IDragHandler> handler = draggableNode->GetComponent<IDragHandler>();
    return (handler && !handler->UsesDragThreshold()) ||
           Vector2::Distance(event.position, event.pressPosition) >= EventSystem::DragThreshold();
}

void PointerTracker::Release(bool mayClick) {
    Dispatch<IPressHandler>(pressedNode, &IPressHandler::OnPointerUp, event);
    if (mayClick && clickableNode == FindHandlerNode<IClickHandler>(event.hit.node))
        Dispatch<IClickHandler>(clickableNode, &IClickHandler::OnPointerClick, event);
    if (event.isDragging)
        Dispatch<IDragHandler>(draggableNode, &IDragHandler::OnEndDrag, event);

    event.isDragging = false;
    pressedNode = clickableNode = draggableNode = nullptr;
    // A lifted finger no longer hovers over anything.
    if (event.pointerId != Pointer::mouseId)
        Hover(nullptr);
}

} // namespace Engine
