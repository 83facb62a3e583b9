#pragma once

#include "engine/canvas/ui_component.h"
#include "engine/layout/alignment.h"

namespace Engine {

/// Places its active children, and asks for the room that they need. Positions run from its top left.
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

    std::vector<Ref<RectTransform>> PlacedChildren() const;
    /// Its size without the padding.
    float InnerSize(int axis) const { return GetRectTransform().Size()[axis] - padding.Along(axis); }
    /// Where content of that size begins.
    float StartOffset(int axis, float contentSize) const;
    static void Place(RectTransform& child, int axis, float position, float size);

private:
    RectOffset padding;
    Alignment alignment = Alignment::TopLeft;
};

} // namespace Engine
