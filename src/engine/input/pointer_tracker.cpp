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
    if (std::exchange(hitScreenVersion, Screen::Version()) == Screen::Version() && isResting)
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
    draggable = std::move(node);
    Dispatch<IDragHandler>(draggable, &IDragHandler::OnBeginDrag, event);
}

void PointerTracker::Hover(const Handle<SceneNode>& node) {
    std::vector<Handle<SceneNode>> chain;
    for (Handle<SceneNode> each = node; each; each = each->Parent())
        chain.push_back(each);

    const std::vector<Handle<SceneNode>> before = std::exchange(hovered, chain);
    for (const Handle<SceneNode>& each : before) {
        if (std::ranges::count(chain, each) == 0)
            Dispatch<IHoverHandler>(each, &IHoverHandler::OnPointerExit, event);
    }
    for (const Handle<SceneNode>& each : chain) {
        if (std::ranges::count(before, each) == 0)
            Dispatch<IHoverHandler>(each, &IHoverHandler::OnPointerEnter, event);
    }
}

void PointerTracker::Press() {
    CountClick();
    event.pressPosition = event.position;
    event.pressHit = event.hit;
    if (FindHandlerNode<ISelectHandler>(event.hit.node) != EventSystem::Selected())
        EventSystem::SetSelected(nullptr);

    clickable = FindHandlerNode<IClickHandler>(event.hit.node);
    if (EventSystem::Guard().Rejects(clickable, event.position)) {
        clickable = nullptr;
    } else {
        pressed = FindHandlerNode<IPressHandler>(event.hit.node);
        EventSystem::Guard().OnPress(event.position);
    }
    draggable = FindHandlerNode<IDragHandler>(event.hit.node);
    Dispatch<IPressHandler>(pressed, &IPressHandler::OnPointerDown, event);
    Dispatch<IDragHandler>(draggable, &IDragHandler::OnPotentialDrag, event);
}

void PointerTracker::CountClick() {
    const bool isSoon = Time::UnscaledTime() - std::exchange(pressTime, Time::UnscaledTime()) < doubleClickSeconds;
    const bool isNear = Vector2::Distance(event.position, event.pressPosition) < EventSystem::DragThreshold();
    event.clickCount = isSoon && isNear ? event.clickCount + 1 : 1;
}

void PointerTracker::Move() {
    if (!draggable)
        return;
    if (!event.isDragging) {
        if (!IsDragDue())
            return;
        event.isDragging = true;
        EventSystem::Guard().OnDrag();
        Dispatch<IDragHandler>(draggable, &IDragHandler::OnBeginDrag, event);
        if (pressed != draggable) {
            clickable = nullptr;
            Dispatch<IPressHandler>(std::exchange(pressed, nullptr), &IPressHandler::OnPointerUp, event);
        }
    }
    Dispatch<IDragHandler>(draggable, &IDragHandler::OnDrag, event);
}

bool PointerTracker::IsDragDue() const {
    const Handle<IDragHandler> handler = draggable->GetComponent<IDragHandler>();
    return (handler && !handler->UsesDragThreshold()) ||
           Vector2::Distance(event.position, event.pressPosition) >= EventSystem::DragThreshold();
}

void PointerTracker::Release(bool mayClick) {
    Dispatch<IPressHandler>(pressed, &IPressHandler::OnPointerUp, event);
    if (mayClick && clickable == FindHandlerNode<IClickHandler>(event.hit.node))
        Dispatch<IClickHandler>(clickable, &IClickHandler::OnPointerClick, event);
    if (event.isDragging)
        Dispatch<IDragHandler>(draggable, &IDragHandler::OnEndDrag, event);

    event.isDragging = false;
    pressed = clickable = draggable = nullptr;
    if (event.pointerId != Pointer::mouseId)
        Hover(nullptr);
}

} // namespace Engine
