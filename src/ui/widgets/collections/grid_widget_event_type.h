#pragma once

#include "ui/widgets/widget_event.h"

namespace Nuvo {

/// The events with which a populator can scroll its grids: `EmitWidgetEvent(GridWidgetEventType::SCROLL_TO_INDEX,
/// {index})`.
struct GridWidgetEventType : WidgetEventType {
    static constexpr WidgetEventType SCROLL_TO_TOP{0};
    /// The event's only argument is the index of the entry to which the grid scrolls.
    static constexpr WidgetEventType SCROLL_TO_INDEX{1};
};

} // namespace Nuvo
