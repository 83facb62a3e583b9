#pragma once

#include "engine/layout/layout_group.h"

namespace Engine {

/// A row or a column. Each child gets its least size, then all grow together to their preferred
/// sizes, and what is left goes to the flexible ones.
class LinearLayoutGroup : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    /// Whether it sets its children's sizes along an axis, or only places them.
    bool ControlsChildSize(int axis) const { return axis == 0 ? controlWidth : controlHeight; }
    /// Whether every child counts as flexible along an axis.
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
