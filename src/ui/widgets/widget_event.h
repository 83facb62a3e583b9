#pragma once

#include "ui/widgets/view_callback.h"

#include <deque>

namespace Nuvo {

/// Whether a widget receives an event before or after the populator has refreshed the widget data.
enum class WidgetEventExecutionType { PRE, POST };

/// A type of event that a populator sends to its widgets. Subclasses have constants for their types. Two types with the
/// same number are equal.
struct WidgetEventType {
    bool operator==(const WidgetEventType&) const = default;
    int32_t GetHashCode() const { return internalValue; }

    int internalValue = 0;
};

/// Handles one type of event for a widget. Each event waits until `ExecuteEvents` handles it. The arguments of the
/// waiting events are in `events`.
struct WidgetEventListener : Object {
    using ExecuteEvent = ViewCallback;

    WidgetEventListener(WidgetEventExecutionType executionType, WidgetEventType eventType, ExecuteEvent onEvent)
        : executionType(executionType), eventType(eventType), onEvent(std::move(onEvent)) {}

    /// Handles the events that are waiting at the moment, with the oldest first. If the handler throws, the event is
    /// not handled again.
    void ExecuteEvents();

    const WidgetEventExecutionType executionType;
    const WidgetEventType eventType;
    ExecuteEvent onEvent;
    std::deque<ListRef> events;
};

} // namespace Nuvo
