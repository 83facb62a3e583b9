#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {

/// Gives its node a fixed minimum, preferred or flexible size for the layout. These sizes take precedence over those
/// that texts, pictures and layout groups ask for. A negative value means that the size is not set.
class LayoutElement : public UIComponent, public ILayoutElement, public ILayoutIgnorer {
public:
    float MinWidth() const { return minWidth; }
    float MinHeight() const { return minHeight; }
    float PreferredWidth() const { return preferredWidth; }
    float PreferredHeight() const { return preferredHeight; }
    float FlexibleWidth() const { return flexibleWidth; }
    float FlexibleHeight() const { return flexibleHeight; }
    bool IgnoresLayout() const override { return ignoreLayout; }
    int LayoutPriority() const override { return 1; }

    void SetMinWidth(float value) { ChangeLayout(minWidth, value); }
    void SetMinHeight(float value) { ChangeLayout(minHeight, value); }
    void SetPreferredWidth(float value) { ChangeLayout(preferredWidth, value); }
    void SetPreferredHeight(float value) { ChangeLayout(preferredHeight, value); }
    void SetFlexibleWidth(float value) { ChangeLayout(flexibleWidth, value); }
    void SetFlexibleHeight(float value) { ChangeLayout(flexibleHeight, value); }

    LayoutSizes Measure(int axis) override;

    static void Describe(Fields<LayoutElement>& fields);

protected:
    void OnEnable() override { SetLayoutDirty(); }
    void OnDisable() override { SetLayoutDirty(); }

private:
    float minWidth = -1;
    float minHeight = -1;
    float preferredWidth = -1;
    float preferredHeight = -1;
    float flexibleWidth = -1;
    float flexibleHeight = -1;
    bool ignoreLayout = false;
};

} // namespace Engine
