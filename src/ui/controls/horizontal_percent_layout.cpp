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
        // `Percent` is a fraction of the width. At exactly 1, a child whose anchors and pivot are on the left ends at
        // the right edge.
        const float fraction = element->Percent();
        const float x =
            fraction == 1 ? width - child.Width() : width * fraction + static_cast<float>(element->xPositionAdjustment);
        if (x != child.AnchoredPosition().x)
            child.SetAnchoredPosition({x, child.AnchoredPosition().y});
    }
}

} // namespace Nuvo
