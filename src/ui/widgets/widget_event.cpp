#include "ui/widgets/widget_event.h"

namespace Nuvo {

void WidgetEventListener::ExecuteEvents() {
    // The handler may emit new events. These wait until the next call, so the number of events is fixed here.
    // `events` could be empty earlier if the handler itself called this function.
    for (size_t remaining = events.size(); remaining > 0 && !events.empty(); --remaining) {
        const ListRef arguments = events.front();
        events.pop_front();
        onEvent(arguments);
    }
}

} // namespace Nuvo
