#pragma once

#include "net/base_api.h"

namespace Pellory {

/// Reports the events of split tests. Nobody hears how these calls end.
class MetricsAPI : public BaseAPI {
public:
    /// Without a timestamp, at the server's present time.
    static void SendExperimentEvent(const std::string& eventName, const Value& additionalData,
                                    std::optional<int64_t> timestamp = {});
    /// An empty list makes no call.
    static void SendExperimentEvents(const ValueList& events);
};

} // namespace Pellory
