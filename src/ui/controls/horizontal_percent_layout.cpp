#include "ui/controls/horizontal_percent_layout.h"

#include "foundation/ui/transform_extension.h"
#include "runtime/fields.h"

namespace Nuvo {

void PercentLayoutElement::Describe(Fields<PercentLayoutElement>& fields) {
    fields.Add("percent", &PercentLayoutElement::percent).Add("adjustment", &PercentLayoutElement::xPositionAdjustment);
}

void HorizontalPercentLayout::OnLateUpdate() {
    if (std::exchange(numChildren, Node().ChildCount()) != Node().ChildCount())
        PlaceChildren();
}

void HorizontalPercentLayout::PlaceChildren() {
    const float width = GetRectTransform().Width();
    for (int i = 0; i < numChildren; ++i) {
        const Handle<PercentLayoutElement> element =
            TransformExtension::GetComponentInChild<PercentLayoutElement>(Node(), i);
        if (!element)
            continue;
        RectTransform& child = element->GetRectTransform();
        const float x = element->Percent() == 1
                            ? width - child.Width()
                            : width * element->Percent() + static_cast<float>(element->xPositionAdjustment);
        child.SetAnchoredPosition({x, child.AnchoredPosition().y});
    }
}

} // namespace Nuvo
