#include "engine/input/tap_guard.h"

#include "engine/frame/frame_time.h"
#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"

namespace Engine {
namespace {

constexpr double deafSeconds = 0.5;
/// Whoever taps "Accept" down a list expects the next one there, and only has to have seen it.
constexpr double sameWordsDeafSeconds = 0.15;
constexpr double doubleTapSeconds = 0.3;
/// As far apart as two taps of one finger may be, about as wide as a button is high.
constexpr float sameSpotInches = 0.3f;

Handle<SceneNode> ControlAt(Vector2 screenPoint) {
    return FindHandlerNode<IClickHandler>(EventSystem::HitAt(screenPoint).node);
}

/// What a list's rows are dragged by.
Handle<SceneNode> ListOf(const Handle<SceneNode>& control) {
    return FindHandlerNode<IDragHandler>(control);
}

std::string WordsOn(const Handle<SceneNode>& control) {
    const Handle<Text> text = control ? control->GetComponentInChildren<Text>() : nullptr;
    return text ? text->GetText() : "";
}

} // namespace

void TapGuard::Watch() {
    if (!spot || std::exchange(screenVersion, Screen::Version()) == Screen::Version())
        return;
    const Handle<SceneNode> present = ControlAt(spot->point);
    if (std::exchange(spot->occupant, present) != present)
        spot->changeTime = Time::UnscaledTime();
}

void TapGuard::OnPress(Vector2 screenPoint) {
    const Handle<SceneNode> control = ControlAt(screenPoint);
    spot = Spot{.point = screenPoint,
                .time = Time::UnscaledTime(),
                .pressed = control,
                .list = ListOf(control),
                .words = WordsOn(control),
                .occupant = control};
}

void TapGuard::OnSurprise(SceneNode& screen) {
    surprise = &screen;
    surpriseTime = Time::UnscaledTime();
}

bool TapGuard::Rejects(const Handle<SceneNode>& control, Vector2 screenPoint) const {
    const double now = Time::UnscaledTime();
    if (surprise && control && control->IsDescendantOf(*surprise) && now - surpriseTime < deafSeconds)
        return true;
    if (!spot || control != spot->occupant || control == spot->pressed)
        return false;
    if (Vector2::Distance(screenPoint, spot->point) > sameSpotInches * Screen::Dpi())
        return false;
    const bool isSameAgain =
        spot->list && ListOf(control) == spot->list && !spot->words.empty() && WordsOn(control) == spot->words;
    return now - spot->time < doubleTapSeconds ||
           (control && now - spot->changeTime < (isSameAgain ? sameWordsDeafSeconds : deafSeconds));
}

} // namespace Engine
