/*
 * Turns actions of a player into input events for the engine. Events that belong together are fed
 * first, and then one frame runs to handle them. Longer gestures are sequences of such steps, so
 * they need the caller's `runFrame` to move the clock.
 */
#include "tests/engine/input_driver.h"

#include "engine/camera/camera.h"
#include "engine/canvas/canvas.h"
#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/input/tap_guard.h"

namespace Engine {
namespace {

constexpr int strokeFrames = 10;
// Holding still for these frames is what sets Drag apart from Fling.
constexpr int restFrames = 15;

float StrokeFraction(int frame) {
    return static_cast<float>(frame) / strokeFrames;
}

} // namespace

Vector2 InputDriver::PointOf(const SceneNode& node) {
    // Nodes may have changed since the last frame, so their rectangles must be brought up to date
    // before they are measured.
    Canvas::UpdateLayouts();
    const RectTransform* rect = RectTransform::Of(node);
    const Handle<Canvas> canvas = Canvas::Above(node);
    const Vector3 middle = node.TransformPoint(Vector3::FromXY(rect ? rect->LocalRect().Center() : Vector2()));
    return RectTransform::WorldToScreenPoint(middle, canvas ? canvas->ViewingCamera() : Camera::Main());
}

bool InputDriver::CanReach(const SceneNode& node) {
    const Handle<SceneNode> hit = EventSystem::HitAt(PointOf(node)).node;
    return hit && hit->IsDescendantOf(node);
}

bool InputDriver::IsTapIgnored(Vector2 point) {
    EventSystem::TheTapGuard().NoticeReplacedControl();
    // Judged by the node that would handle the click, which may be a parent of the one that was
    // hit.
    return EventSystem::TheTapGuard().IsHastyTap(FindHandlerNode<IClickHandler>(EventSystem::HitAt(point).node), point);
}

void InputDriver::Press(Vector2 point, int pointerId) {
    Input::FeedPress(point, pointerId);
    runFrame();
}

void InputDriver::MoveTo(Vector2 point, int pointerId) {
    Input::FeedMove(point, pointerId);
    runFrame();
}

void InputDriver::Release(Vector2 point, int pointerId) {
    Input::FeedRelease(point, pointerId);
    runFrame();
}

void InputDriver::Tap(Vector2 point) {
    Press(point);
    Release(point);
}

void InputDriver::Tap(const SceneNode& node) {
    // A frame can destroy the node and leave the reference dangling, so the loop checks this
    // handle instead.
    const Handle<const SceneNode> target(&node);
    Vector2 point = PointOf(node);
    for (int frame = 0; frame < 60 && IsTapIgnored(point); ++frame) {
        runFrame();
        // The node may have moved during this frame. If it was destroyed, the tap hits its last position.
        if (target)
            point = PointOf(*target);
    }
    Tap(point);
}

void InputDriver::Drag(Vector2 from, Vector2 to) {
    Stroke(from, to);
    for (int frame = 0; frame < restFrames; ++frame)
        runFrame();
    Release(to);
}

void InputDriver::Fling(Vector2 from, Vector2 to) {
    Stroke(from, to);
    Release(to);
}

void InputDriver::Pinch(Vector2 center, float fromDistance, float toDistance) {
    // Both fingers change before the frame runs, so the engine never sees a distance with only one
    // of them moved. From 100 to 300, each finger moves 10 units per frame.
    const auto feedBoth = [&](void (*feed)(Vector2, int), float distance) {
        feed(center - Vector2{distance / 2, 0}, 0);
        feed(center + Vector2{distance / 2, 0}, 1);
        runFrame();
    };
    feedBoth(&Input::FeedPress, fromDistance);
    for (int frame = 1; frame <= strokeFrames; ++frame)
        feedBoth(&Input::FeedMove, std::lerp(fromDistance, toDistance, StrokeFraction(frame)));
    feedBoth(&Input::FeedRelease, toDistance);
}

void InputDriver::Scroll(Vector2 point, float notches) {
    // Moves the pointer first, so that the wheel turns above this point.
    Input::FeedMove(point);
    Input::FeedWheel({0, notches});
    runFrame();
}

void InputDriver::Type(std::string text) {
    Input::FeedText(std::move(text));
    runFrame();
}

void InputDriver::PressKey(Key key, bool shift, bool control) {
    Input::FeedKey(key, shift, control);
    runFrame();
}

void InputDriver::Stroke(Vector2 from, Vector2 to) {
    Press(from);
    // Starts at 1, because Press has already used `from`. The last fraction is 1, so the stroke
    // ends exactly at `to`.
    for (int frame = 1; frame <= strokeFrames; ++frame)
        MoveTo(Vector2::Lerp(from, to, StrokeFraction(frame)));
}

} // namespace Engine
