#include "engine/input/tap_guard.h"

#include "engine/frame/frame_time.h"
#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"

namespace Engine {
namespace {

constexpr double ignoreTapsSeconds = 0.5;
/// When the player taps a button in a list, the same button of the next entry may take its place. Taps on the new
/// button are rejected for at least this time. It is short, because the player may want to tap "Accept" for one request
/// after another.
constexpr double shortIgnoreSeconds = 0.15;
constexpr double doubleTapSeconds = 0.3;
/// The greatest distance between two taps that count as taps on the same point. This is about the height of a button.
constexpr float samePointInches = 0.3f;

Handle<SceneNode> ControlAt(Vector2 screenPoint) {
    return FindHandlerNode<IClickHandler>(EventSystem::HitAt(screenPoint).node);
}

/// Returns the node that moves when the player drags from this control, such as the list that contains it.
Handle<SceneNode> ListOf(const Handle<SceneNode>& control) {
    return FindHandlerNode<IDragHandler>(control);
}

std::string TextOn(const Handle<SceneNode>& control) {
    const Handle<Text> text = control ? control->GetComponentInChildren<Text>() : nullptr;
    return text ? text->GetText() : "";
}

} // namespace

void TapGuard::NoticeReplacedControl() {
    if (!lastPress)
        return;
    const bool hasScreenChanged = std::exchange(screenVersion, Screen::PictureVersion()) != Screen::PictureVersion();
    if (!hasScreenChanged)
        return;
    const Handle<SceneNode> latestControlAtPoint = ControlAt(lastPress->point);
    if (std::exchange(lastPress->latestControlAtPoint, latestControlAtPoint) != latestControlAtPoint)
        lastPress->controlChangeTime = Time::UnscaledTime();
}

void TapGuard::OnPress(Vector2 screenPoint) {
    const Handle<SceneNode> control = ControlAt(screenPoint);
    // After a tap on a button such as "Accept", the list can move up, so that the next entry's "Accept" is at this
    // point. `IsHastyTap` recognises this by the list and the text.
    lastPress = Press{.point = screenPoint,
                      .time = Time::UnscaledTime(),
                      .control = control,
                      .list = ListOf(control),
                      .text = TextOn(control),
                      .latestControlAtPoint = control};
}

void TapGuard::OnScreenOpenedItself(SceneNode& screen) {
    screenOpenedByGame = &screen;
    screenOpenedTime = Time::UnscaledTime();
}

bool TapGuard::IsHastyTap(const Handle<SceneNode>& control, Vector2 screenPoint) const {
    const double now = Time::UnscaledTime();
    const bool isOnScreenOpenedByGame = screenOpenedByGame && control && control->IsDescendantOf(*screenOpenedByGame);
    if (isOnScreenOpenedByGame && now - screenOpenedTime < ignoreTapsSeconds)
        return true;
    // `latestControlAtPoint` is the control that is now at the point of the last press, or null if there is none.
    const bool hasReplacedPressedControl =
        lastPress && control == lastPress->latestControlAtPoint && control != lastPress->control;
    if (!hasReplacedPressedControl)
        return false;
    if (Vector2::Distance(screenPoint, lastPress->point) > samePointInches * Screen::Dpi())
        return false;
    // The player may want to tap "Accept" for one request after another, so this button is ignored for less time.
    const bool isSameButtonOfNextEntry = lastPress->list && ListOf(control) == lastPress->list &&
                                         !lastPress->text.empty() && TextOn(control) == lastPress->text;
    const double ignoredSeconds = isSameButtonOfNextEntry ? shortIgnoreSeconds : ignoreTapsSeconds;
    const bool hasJustAppeared = control && now - lastPress->controlChangeTime < ignoredSeconds;
    const bool isSecondHalfOfDoubleTap = now - lastPress->time < doubleTapSeconds;
    return isSecondHalfOfDoubleTap || hasJustAppeared;
}

} // namespace Engine
