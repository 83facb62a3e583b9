#include "engine/input/tap_guard.h"

#include "engine/frame/frame_time.h"
#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"
#include "engine/text/text.h"

#include <algorithm>
#include <cmath>

namespace Engine {
namespace {

constexpr double deafSeconds = 0.5;
/// Whoever taps "Accept" down a list expects the next one there, and only has to have seen it.
constexpr double sameWordsDeafSeconds = 0.15;
constexpr double doubleTapSeconds = 0.3;
/// A second tap seldom lands quite where the first one did.
constexpr float fingerInches = 0.3f;
/// Between the places around a press whose controls are remembered.
constexpr float stepInches = 0.2f;

Handle<SceneNode> ControlAt(Vector2 screenPoint) {
    return FindHandlerNode<IClickHandler>(EventSystem::HitAt(screenPoint).node);
}

std::string WordsOn(const Handle<SceneNode>& control) {
    const Handle<Text> text = control ? control->GetComponentInChildren<Text>() : nullptr;
    return text ? text->GetText() : "";
}

/// Of the nearest of those places.
size_t IndexAround(Vector2 offset) {
    const auto step = [](float distance) {
        return std::clamp(std::lround(distance / (stepInches * Screen::Dpi())), -1l, 1l);
    };
    return static_cast<size_t>(4 + step(offset.x) + 3 * step(offset.y));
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
    spot = Spot{.point = screenPoint, .time = Time::UnscaledTime()};
    const float step = stepInches * Screen::Dpi();
    for (const float y : {-step, 0.0f, step}) {
        for (const float x : {-step, 0.0f, step})
            spot->controls[IndexAround({x, y})] = ControlAt(screenPoint + Vector2{x, y});
    }
    spot->occupant = spot->controls[IndexAround({})];
    spot->words = WordsOn(spot->occupant);
}

bool TapGuard::Rejects(const Handle<SceneNode>& control, Vector2 screenPoint) const {
    if (!control || !spot || !spot->changeTime || control == spot->controls[IndexAround(screenPoint - spot->point)] ||
        Vector2::Distance(screenPoint, spot->point) >= fingerInches * Screen::Dpi())
        return false;
    const bool isSameAgain = !spot->words.empty() && WordsOn(control) == spot->words;
    const double now = Time::UnscaledTime();
    return now - spot->time < doubleTapSeconds ||
           now - *spot->changeTime < (isSameAgain ? sameWordsDeafSeconds : deafSeconds);
}

} // namespace Engine
