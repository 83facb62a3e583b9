#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

NAMED_ENUM(AspectMode, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent);

/// Keeps its rectangle at a ratio of width to height.
class AspectRatioFitter : public UIComponent, public ILayoutController {
public:
    void SetAspectRatio(float value) { ChangeLayout(aspectRatio, value); }

    void Arrange(int axis) override;

    static void Describe(Fields<AspectRatioFitter>& fields);

protected:
    void OnEnable() override { SetLayoutDirty(); }

private:
    void FitToParent(Vector2 room);

    AspectMode aspectMode = AspectMode::None;
    float aspectRatio = 1;
};

} // namespace Engine
