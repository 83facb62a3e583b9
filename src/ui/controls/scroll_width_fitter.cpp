/*
 * Passes the width of this node's rectangle on to a layout element as its preferred width, without
 * an upper limit.
 */
#include "ui/controls/scroll_width_fitter.h"

#include "engine/canvas/rect_transform.h"
#include "engine/layout/layout_element.h"
#include "runtime/fields.h"

namespace Nuvo {

void ScrollWidthFitter::Describe(Fields<ScrollWidthFitter>& fields) {
    fields.Add("viewport", &ScrollWidthFitter::viewport);
}

void ScrollWidthFitter::OnRectChanged() {
    if (viewport)
        viewport->SetPreferredWidth(GetRectTransform().Width());
}

} // namespace Nuvo
