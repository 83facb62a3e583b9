/*
 * Reports the sizes stored in its fields to the layout, choosing the width or height values by
 * axis.
 */
#include "engine/layout/layout_element.h"

#include "runtime/fields.h"

namespace Engine {

LayoutSizes LayoutElement::Measure(int axis) {
    // Unset sizes are passed on as negative numbers, which the rebuilder skips, so another element
    // of the node can supply them.
    return axis == 0 ? LayoutSizes{minWidth, preferredWidth, flexibleWidth}
                     : LayoutSizes{minHeight, preferredHeight, flexibleHeight};
}

void LayoutElement::Describe(Fields<LayoutElement>& fields) {
    fields.Add("minWidth", &LayoutElement::minWidth)
        .Add("minHeight", &LayoutElement::minHeight)
        .Add("preferredWidth", &LayoutElement::preferredWidth)
        .Add("preferredHeight", &LayoutElement::preferredHeight)
        .Add("flexibleWidth", &LayoutElement::flexibleWidth)
        .Add("flexibleHeight", &LayoutElement::flexibleHeight)
        .Add("ignoreLayout", &LayoutElement::ignoreLayout)
        .AfterRead(&LayoutElement::SetLayoutDirty);
}

} // namespace Engine
