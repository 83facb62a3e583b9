/*
 * Keeps the size and safe area of the screen in variables that all callers share, and counts the
 * changes that call for a new drawing. The picture versions add this count to one from the scene,
 * so a change in either gives a new number.
 */
#include "engine/render/screen.h"

#include "engine/frame/frame_loop.h"
#include "engine/scene/scene_node.h"

namespace Engine {
namespace {

constexpr float designDpi = 326;

Vector2Int screenSize = Screen::designSize;
std::optional<Rect> safeArea;
uint64_t invalidations = 0;

void ResetAtShutdown() {
    FrameLoop::OnShutdown().Add(+[] {
        screenSize = Screen::designSize;
        safeArea.reset();
    });
}

} // namespace

Vector2Int Screen::Size() {
    return screenSize;
}

void Screen::SetSize(Vector2Int size) {
    ResetAtShutdown();
    screenSize = {std::max(size.x, 1), std::max(size.y, 1)};
    // The old area was measured on the old size, so `SetSafeArea` has to come after `SetSize`.
    safeArea.reset();
    Invalidate();
}

Rect Screen::SafeArea() {
    return safeArea.value_or(Rect::FromMinMax({}, screenSize.ToFloat()));
}

void Screen::SetSafeArea(Rect area) {
    ResetAtShutdown();
    safeArea = area;
}

float Screen::Dpi() {
    // A height of 1334 gives 326, and a height of 667 gives 163.
    return designDpi * screenSize.ToFloat().y / designSize.ToFloat().y;
}

void Screen::Invalidate() {
    ++invalidations;
}

uint64_t Screen::PictureVersion() {
    return invalidations + SceneNode::ChangeCount();
}

uint64_t Screen::PictureVersionOf(const SceneNode& node) {
    return invalidations + node.ChangesWithin();
}

} // namespace Engine
