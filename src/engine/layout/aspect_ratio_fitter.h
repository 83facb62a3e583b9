#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

NAMED_ENUM(AspectMode, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent);

/// Resizes its rectangle so that the width divided by the height is `aspectRatio`. Does nothing if the mode is `None`.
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
