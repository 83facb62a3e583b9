#pragma once

#include "app/metrics/metrics_driver.h"

namespace Pellory {

/// Starts the service that finds out which advertisement has led to the installation of the game. Passes the player's
/// id to this service.
class AttributionMetricsDriver : public SilentMetricsDriver {
public:
    AttributionMetricsDriver();

    std::string GetDriverName() const override { return "AttributionMetrics"; }
    void SetUserId(int userId) override;
};

} // namespace Pellory
