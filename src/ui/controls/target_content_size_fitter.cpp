#include "ui/controls/target_content_size_fitter.h"

#include "runtime/fields.h"

namespace Nuvo {

void TargetContentSizeFitter::Arrange(int axis) {
    const SizeFit fit = axis == 0 ? HorizontalFit() : VerticalFit();
    if (fit == SizeFit::Unconstrained)
        return;
    const Handle<ILayoutElement> element = content ? content->GetComponent<ILayoutElement>() : nullptr;
    const LayoutSizes sizes = element ? element->Measure(axis) : LayoutSizes();
    GetRectTransform().SetSizeWithCurrentAnchors(axis,
                                                 std::max(fit == SizeFit::Min ? sizes.min : sizes.preferred, 0.0f));
}

void TargetContentSizeFitter::Describe(Fields<TargetContentSizeFitter>& fields) {
    fields.Inherit<ContentSizeFitter>().Add("content", &TargetContentSizeFitter::content);
}

} // namespace Nuvo
