#pragma once

#include "engine/canvas/ui_component.h"

#include <cmath>

namespace Engine {
class LayoutElement;
}

namespace Nuvo {

/// On a scroll view's content: makes the viewport as high as the content, perhaps up to a limit.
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
