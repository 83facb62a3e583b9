#include "ui/controls/horizontal_percent_layout.h"

#include "runtime/fields.h"

namespace Nuvo {

void PercentLayoutElement::Describe(Fields<PercentLayoutElement>& fields) {
    fields.Add("percent", &PercentLayoutElement::percent).Add("adjustment", &PercentLayoutElement::xPositionAdjustment);
}

void HorizontalPercentLayout::PlaceChildren() {
    const float width = GetRectTransform().Width();
    for (const Ref<SceneNode>& node : Node().Children()) {
        const Handle<PercentLayoutElement> element = node->GetComponent<PercentLayoutElement>();
        if (!element)
            continue;
        RectTransform& child = element->GetRectTransform();
        // Although the property is called `Percent`, 1 means the right end. There, the child must end exactly at the
        // edge, or else it would be outside the layout.
        const float fraction = element->Percent();
        const float x =
            fraction == 1 ? width - child.Width() : width * fraction + static_cast<float>(element->xPositionAdjustment);
        if (x != child.AnchoredPosition().x)
            child.SetAnchoredPosition({x, child.AnchoredPosition().y});
    }
}

} // namespace Nuvo
