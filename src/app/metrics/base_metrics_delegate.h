#pragma once

#include "app/metrics/metrics_driver.h"

namespace Nuvo {

/// Passes each report to the drivers, in the order in which they were registered. If a driver throws, the remaining
/// ones don't receive the report.
class BaseMetricsDelegate : public Object {
public:
    virtual void SetUserId(int userId);
    virtual void LogEvent(const std::string& eventName, const MetricParameters& parameters);
    virtual void LogError(const std::string& errorKey, const MetricParameters& additionalParameters);
    virtual void LogScreen(const std::string& screenName, const MetricParameters& additionalParameters);
    virtual void LogLevelUp(int newLevel, const MetricParameters& additionalParameters);
    void LogAdRevenue(double amount, const std::string& currencyCode, const MetricParameters& adInfoParameters);

protected:
    /// Logs the report, but only in a debug build.
    void LogDebug(std::string_view name, const MetricParameters& parameters, std::initializer_list<Value> args) const;
};

} // namespace Nuvo
