#pragma once

#include "engine/canvas/ui_component.h"

namespace Engine {
class LayoutElement;
}

namespace Nuvo {

/// On a scroll view's content: lets the viewport ask for the content's width, and scroll when a layout gives it less.
class ScrollWidthFitter : public UIComponent {
public:
    static void Describe(Fields<ScrollWidthFitter>& fields);

protected:
    void OnRectChanged() override;

private:
    Handle<LayoutElement> viewport;
};

} // namespace Nuvo
