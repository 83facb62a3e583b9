#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/render/screen.h"

namespace Engine {

/// Scales the root canvas on its node, so that a rectangle of the size `Screen::designSize` just fits on the screen. It
/// has no effect on a `World` canvas.
class CanvasScaler final : public UIComponent {
public:
    static float ScaleFor(Vector2 screenSize);

    static void Describe(Fields<CanvasScaler>&) {}
};

} // namespace Engine
