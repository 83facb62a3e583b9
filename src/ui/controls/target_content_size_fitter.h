#pragma once

#include "engine/layout/content_size_fitter.h"

namespace Nuvo {

/// Gives its rectangle the size that the first layout element of another node asks for.
class TargetContentSizeFitter : public UIComponent, public ILayoutController {
public:
    SizeFit HorizontalFit() const { return horizontalFit; }
    void SetHorizontalFit(SizeFit value) { ChangeLayout(horizontalFit, value); }
    SizeFit VerticalFit() const { return verticalFit; }
    void SetVerticalFit(SizeFit value) { ChangeLayout(verticalFit, value); }

    void Arrange(int axis) override;

    static void Describe(Fields<TargetContentSizeFitter>& fields);

protected:
    void OnEnable() override { SetLayoutDirty(); }
    void OnDisable() override { SetLayoutDirty(); }
    void OnRectChanged() override { SetLayoutDirty(); }

private:
    SizeFit horizontalFit = SizeFit::Unconstrained;
    SizeFit verticalFit = SizeFit::Unconstrained;
    Handle<SceneNode> content;
};

} // namespace Nuvo
