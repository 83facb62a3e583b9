#pragma once

#include "ui/widgets/widget_event.h"

namespace Nuvo {

/// What a populator can ask of its grids: `EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_INDEX, {index})`.
struct GridWidgetEventType : WidgetEventType {
    static constexpr WidgetEventType SCROLL_TO_TOP{0};
    /// Takes the index of an entry.
    static constexpr WidgetEventType SCROLL_TO_INDEX{1};
};

} // namespace Nuvo
