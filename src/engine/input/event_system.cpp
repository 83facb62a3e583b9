#include "engine/input/event_system.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/graphic_raycaster.h"
#include "engine/input/dispatch.h"
#include "engine/input/pointer_tracker.h"
#include "engine/input/tap_guard.h"
#include "engine/render/screen.h"

#include <map>

namespace Engine {
namespace {

constexpr float dragThresholdInches = 0.04f;

struct State {
    std::map<int, PointerTracker> trackers;
    TapGuard tapGuard;
    Handle<SceneNode> selected;
    std::optional<Handle<SceneNode>> requestedSelection;
    bool isChangingSelection = false;
    bool wasBackPressed = false;
};

State state;

void ProcessPointers() {
    // Lets the guard reject taps on a control that has just appeared where the player has pressed.
    state.tapGuard.NoticeReplacedControl();
    for (const Pointer& pointer : Input::Pointers()) {
        state.trackers[pointer.id].Follow(pointer);
        if (pointer.id != Pointer::mouseId && !pointer.IsDown())
            state.trackers.erase(pointer.id);
    }
}

void ProcessWheel() {
    if (Input::Wheel() == Vector2())
        return;
    PointerEvent event;
    event.position = Input::PointerPosition();
    event.hit = EventSystem::HitAt(event.position);
    event.scrollDelta = Input::Wheel();
    Dispatch<IScrollHandler>(FindHandlerNode<IScrollHandler>(event.hit.node), &IScrollHandler::OnScroll, event);
}

void ProcessKeys() {
    // Ignore the enter key if something is in front of the selected control. For example, a button that has opened a
    // dialog can stay selected behind it. The escape key isn't ignored, because it must close an open dropdown, which
    // is covered, too.
    if (Input::WasPressed(Key::Enter) && state.selected && !EventSystem::IsCovered(*state.selected))
        Dispatch<ISelectHandler>(state.selected, &ISelectHandler::OnSubmit);

    state.wasBackPressed = Input::WasPressed(Key::Escape);
    if (state.wasBackPressed) {
        Dispatch<ISelectHandler>(state.selected, [](ISelectHandler& handler) {
            // `OnCancel` returns whether the control uses the key.
            if (handler.OnCancel())
                state.wasBackPressed = false;
        });
    }
}

} // namespace

PointerHit EventSystem::HitAt(Vector2 screenPoint) {
    const std::vector<GraphicHit> hits = GraphicRaycaster::HitsAt(screenPoint);
    if (hits.empty())
        return {};
    return {&hits[0].graphic->Node(), hits[0].camera, hits[0].worldPosition};
}

TapGuard& EventSystem::TheTapGuard() {
    return state.tapGuard;
}

void EventSystem::HandOverDrag(const PointerEvent& event, Handle<SceneNode> node) {
    state.trackers[event.pointerId].HandOverDrag(std::move(node));
}

float EventSystem::DragThreshold() {
    return dragThresholdInches * Screen::Dpi();
}

Handle<SceneNode> EventSystem::Selected() {
    return state.selected;
}

void EventSystem::SetSelected(Handle<SceneNode> node) {
    state.requestedSelection = std::move(node);
    // If a handler has called this during the loop below, the loop continues with the latest request.
    if (std::exchange(state.isChangingSelection, true))
        return;
    while (state.requestedSelection.has_value()) {
        const Handle<SceneNode> next = *std::exchange(state.requestedSelection, std::nullopt);
        if (next == state.selected)
            continue;
        Dispatch<ISelectHandler>(state.selected, &ISelectHandler::OnDeselect);
        state.selected = next;
        Dispatch<ISelectHandler>(next, &ISelectHandler::OnSelect);
    }
    state.isChangingSelection = false;
}

bool EventSystem::IsChangingSelection() {
    return state.isChangingSelection;
}

bool EventSystem::IsCovered(const SceneNode& node) {
    const RectTransform* rect = RectTransform::Of(node);
    const Handle<Canvas> canvas = Canvas::Above(node);
    if (!rect || !canvas)
        return false;
    const Vector3 center = node.TransformPoint(Vector3::FromXY(rect->LocalRect().Center()));
    const PointerHit hit = HitAt(RectTransform::WorldToScreenPoint(center, canvas->ViewingCamera()));
    // If a pointer hits nothing there, it can't hit this node either. A node also counts as its own descendant.
    return !hit.node || !hit.node->IsDescendantOf(node);
}

bool EventSystem::WasBackPressed() {
    return state.wasBackPressed;
}

void EventSystem::Process() {
    ProcessPointers();
    ProcessWheel();
    ProcessKeys();
}

void EventSystem::Reset() {
    state = State();
}

} // namespace Engine
