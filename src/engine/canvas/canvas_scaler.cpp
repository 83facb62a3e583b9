/*
 * Chooses the smaller ratio, so both sides fit: a 1000x500 design on 2000x750 pixels gives 1.5.
 */
#include "engine/canvas/canvas_scaler.h"

namespace Engine {

float CanvasScaler::ScaleFor(Vector2 screenSize) {
    const Vector2 design = Screen::designSize.ToFloat();
    return std::min(screenSize.x / design.x, screenSize.y / design.y);
}

} // namespace Engine
