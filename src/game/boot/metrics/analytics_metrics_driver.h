#pragma once

#include "app/metrics/metrics_driver.h"
#include "platform/device/analytics_service.h"

namespace Pellory {

/// Sends reports to the platform's analytics service. Reports that are made before the service is ready are lost.
class AnalyticsMetricsDriver : public Object, public IBaseMetricsDriver {
public:
    static constexpr int MAX_PARAMETER_VALUE_LENGTH = 100;

    /// `onReady` runs on the main thread when the service is ready, but not before the next frame. It never runs if the
    /// service is unavailable.
    explicit AnalyticsMetricsDriver(Callback<> onReady);

    std::string GetDriverName() const override { return "AnalyticsMetrics"; }
    void SetUserId(int userId) override;
    void LogEvent(const std::string& eventName, const MetricParameters& parameters) override;
    void LogError(const std::string& errorKey, const MetricParameters& additionalParameters) override;
    void LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) override;
    void LogLevelUp(int newLevel, const MetricParameters& additionalParameters) override;
    void LogAdRevenue(double amount, const std::string& currencyCode,
                      const MetricParameters& adInfoParameters) override;

    void SetUserProperty(const std::string& propertyName, const std::string& propertyValue);
    void LogJoinGroup(int64_t groupId, const MetricParameters& parameters = {});
    void LogPresentOffer(const std::string& itemId, const MetricParameters& parameters = {});
    /// `productId` is not sent to the service.
    void LogPurchase(const std::string& productId, float amount, const std::string& currencyCode,
                     const std::optional<std::string>& transactionId, const MetricParameters& parameters = {});
    void LogTutorialBegin(const MetricParameters& parameters = {}) { LogEvent("tutorial_begin", parameters); }
    void LogTutorialStage(int stageId, const MetricParameters& parameters = {});
    void LogTutorialComplete(const MetricParameters& parameters = {}) { LogEvent("tutorial_complete", parameters); }
    void LogUnlockedAchievement(const std::string& achievementId, const MetricParameters& parameters = {});

private:
    void OnDependenciesChecked(AnalyticsStatus status);
    /// Adds `additions` to the caller's `parameters` and logs the event. Does nothing until the service is ready.
    void LogEventWithAdditions(const std::string& eventName, const MetricParameters& parameters,
                               const DictionaryRef& additions);
    /// Runs `action` if the service is ready. If it throws, the error is logged. `what` says in the log what could not
    /// be done, such as "set the user id".
    void UseService(const std::string& what, const std::function<void(AnalyticsService&)>& action) const;

    Callback<> onReady;
    bool isInitialized = false;
};

} // namespace Pellory
