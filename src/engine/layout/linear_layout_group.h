#pragma once

#include "engine/layout/layout_group.h"

namespace Engine {

/// Places its children in a row or a column. If there isn't enough space for their preferred sizes, the children shrink
/// towards their minimum sizes. If there is more, the flexible children share the rest.
class LinearLayoutGroup : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    /// Whether the group sets the sizes of its children along an axis. Otherwise it only places them.
    bool ControlsChildSize(int axis) const { return axis == 0 ? controlWidth : controlHeight; }
    /// Whether all children share the space that is left along an axis, even if they don't ask for a flexible size.
    bool ExpandsChildren(int axis) const { return axis == 0 ? expandWidth : expandHeight; }

    LayoutSizes Measure(int axis) override;
    void Arrange(int axis) override;

    static void Describe(Fields<LinearLayoutGroup>& fields);

protected:
    explicit LinearLayoutGroup(int mainAxis) : mainAxis(mainAxis) {}

private:
    using Children = std::vector<Ref<RectTransform>>;

    LayoutSizes SizesOf(RectTransform& child, int axis) const;
    LayoutSizes ContentSizes(const Children& children, int axis) const;
    void ArrangeAlong(const Children& children, int axis) const;
    void ArrangeAcross(const Children& children, int axis) const;
    void PlaceInSlot(RectTransform& child, int axis, float position, float slotSize) const;

    int mainAxis;
    float spacing = 0;
    bool controlWidth = true;
    bool controlHeight = true;
    bool expandWidth = false;
    bool expandHeight = false;
    bool reverse = false;
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(0) {}
};

class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(1) {}
};

} // namespace Engine
