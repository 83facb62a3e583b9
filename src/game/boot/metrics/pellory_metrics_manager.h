#pragma once

#include "app/metrics/shared_metrics_manager.h"

namespace Pellory {

/// Adds to each error the versions of the client, the tables and the assets.
class PelloryMetricsDelegate : public BaseMetricsDelegate {
public:
    void LogError(const std::string& errorKey, const MetricParameters& additionalParameters) override;
};

class PelloryMetricsManager : public SharedMetricsManager {
public:
    /// Adds drivers, which hear each report in this order after those of earlier calls.
    void Initialize(const std::vector<Ref<IBaseMetricsDriver>>& metricsDrivers);
};

} // namespace Pellory
