#include "engine/input/tap_guard.h"

#include "engine/frame/frame_time.h"
#include "engine/input/dispatch.h"
#include "engine/input/event_system.h"
#include "engine/render/screen.h"

namespace Engine {
namespace {

constexpr double deafSeconds = 0.5;
/// A second tap seldom lands quite where the first one did.
constexpr float fingerInches = 0.3f;

} // namespace

void TapGuard::Watch() {
    if (!spot || std::exchange(screenVersion, Screen::Version()) == Screen::Version())
        return;
    const Handle<SceneNode> present = FindHandlerNode<IClickHandler>(EventSystem::HitAt(spot->point).node);
    if (std::exchange(spot->occupant, present) != present)
        spot->changeTime = Time::UnscaledTime();
}

void TapGuard::OnPress(const Handle<SceneNode>& control, Vector2 screenPoint) {
    if (control)
        spot = Spot{.point = screenPoint, .control = control, .occupant = control, .changeTime = {}};
}

bool TapGuard::Rejects(const Handle<SceneNode>& control, Vector2 screenPoint) const {
    return control && spot && spot->changeTime && control != spot->control &&
           Time::UnscaledTime() - *spot->changeTime < deafSeconds &&
           Vector2::Distance(screenPoint, spot->point) < fingerInches * Screen::Dpi();
}

} // namespace Engine
