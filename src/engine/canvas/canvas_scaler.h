#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/render/screen.h"

namespace Engine {

/// `Expand` never leaves the canvas smaller than the reference, and `Shrink` never larger.
NAMED_ENUM(ScreenMatchMode, Expand, Shrink, MatchWidthOrHeight);

/// Scales the root canvas on its node with the screen.
class CanvasScaler final : public UIComponent {
public:
    Vector2 ReferenceResolution() const { return referenceResolution; }

    float ScaleFor(Vector2 screenSize) const;

    static void Describe(Fields<CanvasScaler>& fields);

private:
    Vector2 referenceResolution = Screen::designSize.ToFloat();
    ScreenMatchMode matchMode = ScreenMatchMode::Expand;
    /// From 0, the width, to 1, the height.
    float matchWidthOrHeight = 0;
};

} // namespace Engine
