#include "ui/widgets/widget_event.h"

namespace Nuvo {

void WidgetEventListener::ExecuteEvents() {
    for (size_t left = events.size(); left > 0 && !events.empty(); --left) {
        const ValueList arguments = events.front();
        events.pop_front();
        onEvent(arguments);
    }
}

} // namespace Nuvo
