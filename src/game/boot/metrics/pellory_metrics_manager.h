#pragma once

#include "app/metrics/shared_metrics_manager.h"

namespace Pellory {

/// Adds the versions of the client, the tables and the assets to each error report.
class PelloryMetricsDelegate : public BaseMetricsDelegate {
public:
    void LogError(const std::string& errorKey, const MetricParameters& additionalParameters) override;
};

class PelloryMetricsManager : public SharedMetricsManager {
public:
    /// Adds drivers. They receive the reports in the order in which they were added.
    void Initialize(const std::vector<Ref<IBaseMetricsDriver>>& metricsDrivers);
};

} // namespace Pellory
