#pragma once

#include "app/metrics/metrics_driver.h"

namespace Pellory {

/// A base for drivers that want only some kinds of report.
class SilentMetricsDriver : public Object, public IBaseMetricsDriver {
public:
    void SetUserId(int) override {}
    void LogEvent(const std::string&, const MetricParameters&) override {}
    void LogError(const std::string&, const MetricParameters&) override {}
    void LogScreen(const std::string&, const MetricParameters&) override {}
    void LogLevelUp(int, const MetricParameters&) override {}
    void LogAdRevenue(double, const std::string&, const MetricParameters&) override {}
};

} // namespace Pellory
