#pragma once

#include "engine/canvas/ui_component.h"

#include <cmath>

namespace Engine {
class LayoutElement;
}

namespace Nuvo {

/// Makes the viewport of a scroll view as high as its content, but not higher than `maxHeight`. This component belongs
/// on the node of the content.
class ScrollHeightFitter : public UIComponent {
public:
    static void Describe(Fields<ScrollHeightFitter>& fields);

protected:
    void OnRectChanged() override;

private:
    Handle<LayoutElement> viewport;
    float maxHeight = INFINITY;
};

} // namespace Nuvo
