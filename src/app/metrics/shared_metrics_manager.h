#pragma once

#include "app/metrics/base_metrics_delegate.h"

namespace Nuvo {

struct GameUser;

/// Where all metrics are reported. What a driver throws is logged and never reaches the reporter.
/// The drivers and the delegate outlast a restart.
class SharedMetricsManager : public Object {
public:
    /// An instance reports the id of each "user" that the server sends, for as long as it is kept.
    SharedMetricsManager();

    /// Takes the place of an earlier driver of that name.
    static void RegisterDriver(const std::string& name, Ref<IBaseMetricsDriver> driver);
    static std::vector<Ref<IBaseMetricsDriver>> Drivers();

    static void SetUserId(int userId);
    static void LogEvent(const std::string& eventName, const MetricParameters& parameters = {});
    static void LogError(const std::string& errorKey, const MetricParameters& additionalParameters = {});
    static void LogScreen(const std::string& screenName, const MetricParameters& additionalParameters = {});
    static void LogLevelUp(int newLevel, const MetricParameters& additionalParameters = {});
    static void LogAdRevenue(double amount, const std::string& currencyCode,
                             const MetricParameters& adInfoParameters = {});

    static Ref<BaseMetricsDelegate> del;

private:
    void OnUser(const Ref<GameUser>& user);
};

} // namespace Nuvo
