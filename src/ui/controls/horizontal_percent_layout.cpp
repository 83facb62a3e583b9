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
        // At 100 %, the child ends at the right edge. Otherwise it would begin there, and be outside the layout.
        const float x = element->Percent() == 1
                            ? width - child.Width()
                            : width * element->Percent() + static_cast<float>(element->xPositionAdjustment);
        if (x != child.AnchoredPosition().x)
            child.SetAnchoredPosition({x, child.AnchoredPosition().y});
    }
}

} // namespace Nuvo
