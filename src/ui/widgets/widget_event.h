#pragma once

#include "ui/widgets/view_callback.h"

#include <deque>

namespace Nuvo {

/// Whether an event is delivered before or after the frame's refresh.
enum class WidgetEventExecutionType { PRE, POST };

/// A kind of event that a populator sends to its widgets. Subclasses name them; only the number counts.
struct WidgetEventType {
    bool operator==(const WidgetEventType&) const = default;
    int32_t GetHashCode() const { return internalValue; }

    int internalValue = 0;
};

/// A widget's handler for one kind of event, with the events that wait for it.
struct WidgetEventListener : Object {
    using ExecuteEvent = ViewCallback;

    WidgetEventListener(WidgetEventExecutionType executionType, WidgetEventType eventType, ExecuteEvent onEvent)
        : executionType(executionType), eventType(eventType), onEvent(std::move(onEvent)) {}

    /// Handles the events that wait now, oldest first. One whose handler throws is not tried again.
    void ExecuteEvents();

    const WidgetEventExecutionType executionType;
    const WidgetEventType eventType;
    ExecuteEvent onEvent;
    std::deque<ValueList> events;
};

} // namespace Nuvo
