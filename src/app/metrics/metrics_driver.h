#pragma once

#include "net/base_api.h"

namespace Nuvo {

/// The parameters of a report, as in `{{"key", value}}`, or none. All drivers receive the same dictionary, so a driver
/// also sees what earlier drivers have added.
using MetricParameters = RemoteParameters;

/// Sends metrics to one destination, such as the game server.
class IBaseMetricsDriver {
public:
    virtual ~IBaseMetricsDriver() = default;

    virtual std::string GetDriverName() const = 0;
    virtual void SetUserId(int userId) = 0;
    virtual void LogEvent(const std::string& eventName, const MetricParameters& parameters) = 0;
    virtual void LogError(const std::string& errorKey, const MetricParameters& additionalParameters) = 0;
    virtual void LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) = 0;
    virtual void LogLevelUp(int newLevel, const MetricParameters& additionalParameters) = 0;
    virtual void LogAdRevenue(double amount, const std::string& currencyCode,
                              const MetricParameters& adInfoParameters) = 0;
};

/// Base of the drivers that handle only some kinds of report. It ignores every report whose function isn't overridden.
class SilentMetricsDriver : public Object, public IBaseMetricsDriver {
public:
    void SetUserId(int) override {}
    void LogEvent(const std::string&, const MetricParameters&) override {}
    void LogError(const std::string&, const MetricParameters&) override {}
    void LogScreen(const std::string&, const MetricParameters&) override {}
    void LogLevelUp(int, const MetricParameters&) override {}
    void LogAdRevenue(double, const std::string&, const MetricParameters&) override {}
};

/// A base for drivers that report to the game server.
class CorlexTutorialMetricsDriver : public SilentMetricsDriver, public BaseAPI {
public:
    std::string GetDriverName() const override { return "CorlexTutorialAnalytics"; }
    void LogAdRevenue(double, const std::string&, const MetricParameters&) final {}
};

} // namespace Nuvo
