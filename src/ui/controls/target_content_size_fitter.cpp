#include "ui/controls/target_content_size_fitter.h"

#include "runtime/fields.h"

namespace Nuvo {

void TargetContentSizeFitter::Arrange(int axis) {
    const LayoutSizes sizes = ContentSizes(axis);
    lastContentSizes[axis] = sizes;
    const SizeFit fit = axis == 0 ? HorizontalFit() : VerticalFit();
    if (fit == SizeFit::Unconstrained)
        return;
    GetRectTransform().SetSizeWithCurrentAnchors(axis,
                                                 std::max(fit == SizeFit::Min ? sizes.min : sizes.preferred, 0.0f));
}

void TargetContentSizeFitter::OnLateUpdate() {
    // Compares the sizes in every frame. If the content belongs to another layout, this component isn't notified when
    // the content grows.
    if (std::array{ContentSizes(0), ContentSizes(1)} != lastContentSizes)
        SetLayoutDirty();
}

LayoutSizes TargetContentSizeFitter::ContentSizes(int axis) const {
    const Handle<ILayoutElement> element = content ? content->GetComponent<ILayoutElement>() : nullptr;
    return element ? element->Measure(axis) : LayoutSizes();
}

void TargetContentSizeFitter::Describe(Fields<TargetContentSizeFitter>& fields) {
    fields.Inherit<ContentSizeFitter>().Add("content", &TargetContentSizeFitter::content);
}

} // namespace Nuvo
