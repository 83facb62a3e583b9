#include "engine/canvas/canvas_scaler.h"

#include "runtime/fields.h"

namespace Engine {

float CanvasScaler::ScaleFor(Vector2 screenSize) const {
    const float byWidth = screenSize.x / std::max(referenceResolution.x, 1.0f);
    const float byHeight = screenSize.y / std::max(referenceResolution.y, 1.0f);
    if (matchMode == ScreenMatchMode::MatchWidthOrHeight)
        return std::pow(byWidth, 1 - matchWidthOrHeight) * std::pow(byHeight, matchWidthOrHeight);
    return matchMode == ScreenMatchMode::Expand ? std::min(byWidth, byHeight) : std::max(byWidth, byHeight);
}

void CanvasScaler::Describe(Fields<CanvasScaler>& fields) {
    fields.Add("referenceResolution", &CanvasScaler::referenceResolution)
        .Add("matchMode", &CanvasScaler::matchMode)
        .Add("matchWidthOrHeight", &CanvasScaler::matchWidthOrHeight);
}

} // namespace Engine
