#pragma once

#include "app/metrics/metrics_driver.h"

namespace Pellory {

/// Sends events and errors to the game server, each as one text. For example, "opened__tab_2__from_null" is the event
/// "opened" with the parameters "tab" and "from".
class PelloryMetricsDriver : public CorlexTutorialMetricsDriver {
public:
    static constexpr const char* DRIVER_NAME = "BrindleMetrics";

    std::string GetDriverName() const override { return DRIVER_NAME; }
    void LogEvent(const std::string& eventName, const MetricParameters& parameters) override;
    /// Sends the error if the server wants errors with this key. Sends none until the server's configuration has
    /// arrived.
    void LogError(const std::string& errorKey, const MetricParameters& additionalParameters) override;
};

} // namespace Pellory
