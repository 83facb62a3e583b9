/*
 * Turns changes of this node's rectangle into a capped preferred height for a layout element.
 */
#include "ui/controls/scroll_height_fitter.h"

#include "engine/canvas/rect_transform.h"
#include "engine/layout/layout_element.h"
#include "runtime/fields.h"

namespace Nuvo {

void ScrollHeightFitter::Describe(Fields<ScrollHeightFitter>& fields) {
    fields.Add("viewport", &ScrollHeightFitter::viewport).Add("maxHeight", &ScrollHeightFitter::maxHeight);
}

void ScrollHeightFitter::OnRectChanged() {
    // With a `maxHeight` of 300, a height of 500 becomes 300 and 200 stays 200.
    if (viewport)
        viewport->SetPreferredHeight(std::min(GetRectTransform().Height(), maxHeight));
}

} // namespace Nuvo
