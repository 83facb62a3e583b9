#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

NAMED_ENUM(SizeFit, Unconstrained, Min, Preferred);

/// Resizes its rectangle to the minimum or preferred size that the layout elements of the same node ask for. Along an
/// unconstrained axis, the size stays as it is.
class ContentSizeFitter : public UIComponent, public ILayoutController {
public:
    SizeFit HorizontalFit() const { return horizontalFit; }
    void SetHorizontalFit(SizeFit value) { ChangeLayout(horizontalFit, value); }
    SizeFit VerticalFit() const { return verticalFit; }
    void SetVerticalFit(SizeFit value) { ChangeLayout(verticalFit, value); }

    void Arrange(int axis) override;

    static void Describe(Fields<ContentSizeFitter>& fields);

protected:
    void OnEnable() override { SetLayoutDirty(); }

private:
    SizeFit horizontalFit = SizeFit::Unconstrained;
    SizeFit verticalFit = SizeFit::Unconstrained;
};

} // namespace Engine
