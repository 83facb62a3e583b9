#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/render/screen.h"

namespace Engine {

/// Scales the root canvas on its node with the screen, so that all of the design size fits.
class CanvasScaler final : public UIComponent {
public:
    static float ScaleFor(Vector2 screenSize);

    static void Describe(Fields<CanvasScaler>&) {}
};

} // namespace Engine
