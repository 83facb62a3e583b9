/*
 * Sets the width or height of its own rectangle from the sizes that the node's layout elements
 * report.
 */
#include "engine/layout/content_size_fitter.h"

#include "engine/layout/layout_rebuilder.h"
#include "runtime/fields.h"

namespace Engine {

void ContentSizeFitter::Arrange(int axis) {
    const SizeFit fit = axis == 0 ? horizontalFit : verticalFit;
    if (fit == SizeFit::Unconstrained)
        return;
    // Both sizes are 0 if no element asks for one, and the preferred size is never below the
    // minimum.
    const LayoutSizes sizes = LayoutRebuilder::CachedSizesOf(GetRectTransform(), axis);
    GetRectTransform().SetSizeWithCurrentAnchors(axis, fit == SizeFit::Min ? sizes.min : sizes.preferred);
}

void ContentSizeFitter::Describe(Fields<ContentSizeFitter>& fields) {
    fields.Add("horizontalFit", &ContentSizeFitter::horizontalFit).Add("verticalFit", &ContentSizeFitter::verticalFit);
}

} // namespace Engine
