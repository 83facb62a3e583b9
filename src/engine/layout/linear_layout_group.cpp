/*
 * Places children one after another along `mainAxis`, and independently of each other across it.
 * `Measure` adds up the children's sizes along the main axis, or takes the largest across it,
 * while `Arrange` divides the actual room. Both get a child's sizes from `SizesOf`, so a change
 * there affects measuring and placing alike. The resulting slots go to `PlaceInSlot`, which
 * settles the child's final size.
 */
#include "engine/layout/linear_layout_group.h"

#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"
#include "runtime/numeric.h"

#include <algorithm>

namespace Engine {

LayoutSizes LinearLayoutGroup::Measure(int axis) {
    const LayoutSizes content = ContentSizes(ChildrenToPlace(), axis);
    return {content.min + Padding().Along(axis), content.preferred + Padding().Along(axis), content.flexible};
}

void LinearLayoutGroup::Arrange(int axis) {
    Children children = ChildrenToPlace();
    // `Measure` needs no such step, since sums and maxima don't depend on the order.
    if (reverse)
        std::ranges::reverse(children);
    if (axis == mainAxis)
        ArrangeAlong(children, axis);
    else
        ArrangeAcross(children, axis);
}

LayoutSizes LinearLayoutGroup::SizesOf(RectTransform& child, int axis) const {
    // If the group doesn't control the size, `PlaceInSlot` gives the child this size.
    const float currentSize = child.SizeDelta()[axis];
    LayoutSizes sizes = ControlsChildSize(axis)
                            ? LayoutRebuilder::CachedSizesOf(child, axis)
                            : LayoutSizes{.min = currentSize, .preferred = currentSize, .flexible = 0};
    // This is a lower limit: a child that asks for 3 keeps 3, and gets three times the share of
    // one that asks for none.
    if (ExpandsChildren(axis))
        sizes.flexible = std::max(sizes.flexible, 1.0f);
    return sizes;
}

LayoutSizes LinearLayoutGroup::ContentSizes(const Children& children, int axis) const {
    const bool isAlong = axis == mainAxis;
    // The size is unsigned, so for an empty list, subtracting 1 would wrap around to a huge
    // number. Three children with a spacing of 10 have gaps of 20.
    const float gaps = isAlong && !children.empty() ? spacing * static_cast<float>(children.size() - 1) : 0;
    const auto combine = [isAlong](float a, float b) { return isAlong ? a + b : std::max(a, b); };
    LayoutSizes total{.min = gaps, .preferred = gaps, .flexible = 0};
    for (const Ref<RectTransform>& child : children) {
        const LayoutSizes sizes = SizesOf(*child, axis);
        total = {combine(total.min, sizes.min), combine(total.preferred, sizes.preferred),
                 combine(total.flexible, sizes.flexible)};
    }
    return total;
}

void LinearLayoutGroup::ArrangeAlong(const Children& children, int axis) const {
    const LayoutSizes total = ContentSizes(children, axis);
    const float spare = std::max(InnerSize(axis) - total.preferred, 0.0f);
    // The part of the difference between the minimum and the preferred sizes for which there is room, from 0 to 1.
    const float preferredShare = InverseLerp(total.min, total.preferred, InnerSize(axis));
    // With 90 to spare and flexible sizes of 1 and 2, the children get 30 and 60 on top of their
    // preferred sizes.
    const float sparePerFlexible = total.flexible > 0 ? spare / total.flexible : 0;
    // Flexible children use up the spare space, so the alignment moves the start just when there
    // are none. If space is lacking, any overflow is at the far end.
    const bool leavesSpace = spare > 0 && total.flexible == 0;
    float position = leavesSpace ? StartOffset(axis, total.preferred) : Padding().Leading(axis);
    for (const Ref<RectTransform>& child : children) {
        const LayoutSizes sizes = SizesOf(*child, axis);
        // If there is enough space, the child gets at least its preferred size. An interpolated size could be slightly
        // smaller because of rounding, and the child's text could then wrap.
        const float baseSize =
            preferredShare > 0.9999f ? sizes.preferred : Lerp(sizes.min, sizes.preferred, preferredShare);
        const float size = baseSize + sizes.flexible * sparePerFlexible;
        PlaceInSlot(*child, axis, position, size);
        position += size + spacing;
    }
}

void LinearLayoutGroup::ArrangeAcross(const Children& children, int axis) const {
    const float room = InnerSize(axis);
    for (const Ref<RectTransform>& child : children) {
        const LayoutSizes sizes = SizesOf(*child, axis);
        // The children don't compete for room here, so the amount of flexibility doesn't matter.
        // With sizes of 20 and 50 in a room of 80, a child gets 50, or 80 if flexible.
        const float maxSize = sizes.flexible > 0 ? room : sizes.preferred;
        // The child gets its minimum size even if there is less room.
        const float size = Clamp(room, sizes.min, maxSize);
        PlaceInSlot(*child, axis, StartOffset(axis, size), size);
    }
}

void LinearLayoutGroup::PlaceInSlot(RectTransform& child, int axis, float position, float slotSize) const {
    // A child that keeps its own size is aligned within the slot: with a size of 40 in a slot of
    // 100, an alignment of 0.5 moves it by 30.
    const float size = ControlsChildSize(axis) ? slotSize : child.SizeDelta()[axis];
    Place(child, axis, position + (slotSize - size) * AlignmentAlong(GetAlignment(), axis), size);
}

void LinearLayoutGroup::Describe(Fields<LinearLayoutGroup>& fields) {
    fields.Inherit<LayoutGroup>()
        .Add("spacing", &LinearLayoutGroup::spacing)
        .Add("controlWidth", &LinearLayoutGroup::controlWidth)
        .Add("controlHeight", &LinearLayoutGroup::controlHeight)
        .Add("expandWidth", &LinearLayoutGroup::expandWidth)
        .Add("expandHeight", &LinearLayoutGroup::expandHeight)
        .Add("reverse", &LinearLayoutGroup::reverse);
}

} // namespace Engine
