#pragma once

#include "app/metrics/metrics_driver.h"

namespace Pellory {

/// Posts each event and error to the game server as one key, as in "opened__tab_2__from_null".
class PelloryMetricsDriver : public CorlexTutorialMetricsDriver {
public:
    static constexpr const char* DRIVER_NAME = "BrindleMetrics";

    std::string GetDriverName() const override { return DRIVER_NAME; }
    void LogEvent(const std::string& eventName, const MetricParameters& parameters) override;
    /// Only once the server has said which errors it does not want.
    void LogError(const std::string& errorKey, const MetricParameters& additionalParameters) override;
};

} // namespace Pellory
