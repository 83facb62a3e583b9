/*
 * Provides the steps that layout groups share: choosing the children, finding where the content
 * starts and setting a child's extent along one axis.
 */
#include "engine/layout/layout_group.h"

#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"

namespace Engine {

void LayoutGroup::OnDisable() {
    SetLayoutDirty();
    // Marks each child for a separate layout, because this group no longer lays out its children.
    for (const Ref<RectTransform>& child : ChildrenToPlace())
        LayoutRebuilder::MarkForRebuild(*child);
}

std::vector<Ref<RectTransform>> LayoutGroup::ChildrenToPlace() const {
    std::vector<Ref<RectTransform>> children;
    children.reserve(Node().Children().size());
    for (const Ref<SceneNode>& child : Node().Children()) {
        if (RectTransform* rect = RectTransform::Of(*child); rect && LayoutRebuilder::TakesPart(*rect))
            children.emplace_back(rect);
    }
    // The children keep their order in the scene tree, so a group can derive a child's place from
    // its index.
    return children;
}

float LayoutGroup::StartOffset(int axis, float contentSize) const {
    // With a leading padding of 10, an inner size of 300 and centred content of 200, the offset is
    // 10 + 100 * 0.5 = 60. Content that is too large makes the second term negative, so it
    // overflows equally on both sides.
    return padding.Leading(axis) + (InnerSize(axis) - contentSize) * AlignmentAlong(alignment, axis);
}

void LayoutGroup::Place(RectTransform& child, int axis, float position, float size) {
    child.SetInsetAndSizeFromParentEdge(axis == 0 ? RectEdge::Left : RectEdge::Top, position, size);
}

void LayoutGroup::Describe(Fields<LayoutGroup>& fields) {
    fields.Add("padding", &LayoutGroup::padding)
        .Add("align", &LayoutGroup::alignment)
        .AfterRead(&LayoutGroup::SetLayoutDirty);
}

} // namespace Engine
