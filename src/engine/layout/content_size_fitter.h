#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

NAMED_ENUM(SizeFit, Unconstrained, Min, Preferred);

/// Gives its rectangle the size that the layout elements of its node ask for.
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
