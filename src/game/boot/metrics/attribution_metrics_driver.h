#pragma once

#include "app/metrics/metrics_driver.h"

namespace Pellory {

/// Starts the attribution service, and tells it who the player is.
class AttributionMetricsDriver : public SilentMetricsDriver {
public:
    AttributionMetricsDriver();

    std::string GetDriverName() const override { return "AttributionMetrics"; }
    void SetUserId(int userId) override;
};

} // namespace Pellory
