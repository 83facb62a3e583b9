#pragma once

#include "net/base_api.h"

namespace Pellory {

/// Sends the events with which the server evaluates split tests. These calls have no callbacks.
class MetricsAPI : public BaseAPI {
public:
    /// Sends one event. If `timestamp` is null, the event gets the server's current time.
    static void SendExperimentEvent(const std::string& eventName, const Value& additionalData,
                                    std::optional<int64_t> timestamp = {});
    /// Makes no call if the list is empty.
    static void SendExperimentEvents(const ListRef& events);
};

} // namespace Pellory
