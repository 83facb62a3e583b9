#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/layout/alignment.h"

namespace Engine {

/// Base of the components that place the children of their node. Inactive children, and children that ignore the
/// layout, are left out.
class LayoutGroup : public UIComponent, public ILayoutElement, public ILayoutGroup {
public:
    const RectOffset& Padding() const { return padding; }
    void SetPadding(RectOffset value) { ChangeLayout(padding, value); }
    Alignment GetAlignment() const { return alignment; }

    static void Describe(Fields<LayoutGroup>& fields);

protected:
    void OnEnable() override { SetLayoutDirty(); }
    void OnDisable() override;
    void OnChildrenChanged() override { SetLayoutDirty(); }

    std::vector<Ref<RectTransform>> ChildrenToPlace() const;
    /// Returns the size of the group's rectangle without the padding.
    float InnerSize(int axis) const { return GetRectTransform().Size()[axis] - padding.Along(axis); }
    /// Returns the distance from the left edge (axis 0) or the top edge (axis 1) at which content with the size
    /// `contentSize` begins. It depends on the padding and the alignment.
    float StartOffset(int axis, float contentSize) const;
    static void Place(RectTransform& child, int axis, float position, float size);

private:
    RectOffset padding;
    Alignment alignment = Alignment::TopLeft;
};

} // namespace Engine
