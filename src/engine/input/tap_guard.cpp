#include "engine/input/tap_guard.h"

#include "engine/frame/frame_time.h"
#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"

namespace Engine {
namespace {

constexpr double deafSeconds = 0.5;
/// When the player taps a button in a list, the same button of the next entry may take its place. Taps on the new
/// button are rejected for at least this time. It is short, because the player may want to tap "Accept" for one request
/// after another.
constexpr double sameWordsDeafSeconds = 0.15;
constexpr double doubleTapSeconds = 0.3;
/// The greatest distance between two taps that count as taps on the same point. This is about the height of a button.
constexpr float sameSpotInches = 0.3f;

Handle<SceneNode> ControlAt(Vector2 screenPoint) {
    return FindHandlerNode<IClickHandler>(EventSystem::HitAt(screenPoint).node);
}

/// Returns the node that moves when the player drags from this control, such as the list that contains it.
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
