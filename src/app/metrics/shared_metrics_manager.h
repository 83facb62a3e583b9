#pragma once

#include "app/metrics/base_metrics_delegate.h"

namespace Nuvo {

struct GameUser;

/// Reports metrics to the registered drivers. If a driver throws, the exception is logged and doesn't reach the caller.
/// The drivers are kept when the game restarts within its process.
class SharedMetricsManager : public Object {
public:
    /// Adds a hook for the member "user", which reports the user's id to the drivers.
    SharedMetricsManager();

    /// Registers a driver. If another driver has the same name, the new one replaces it.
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
