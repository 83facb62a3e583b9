#pragma once

#include "app/metrics/metrics_driver.h"
#include "platform/device/analytics_service.h"

namespace Pellory {

/// Reports to the platform's analytics service. What comes before the service is ready is lost.
class AnalyticsMetricsDriver : public Object, public IBaseMetricsDriver {
public:
    static constexpr int MAX_PARAMETER_VALUE_LENGTH = 100;

    /// `onReady` runs on the main thread in a later frame, or never if the service is unavailable.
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
    /// The service is not told the product.
    void LogPurchase(const std::string& productId, float amount, const std::string& currencyCode,
                     const std::optional<std::string>& transactionId, const MetricParameters& parameters = {});
    void LogTutorialBegin(const MetricParameters& parameters = {}) { LogEvent("tutorial_begin", parameters); }
    void LogTutorialStage(int stageId, const MetricParameters& parameters = {});
    void LogTutorialComplete(const MetricParameters& parameters = {}) { LogEvent("tutorial_complete", parameters); }
    void LogUnlockedAchievement(const std::string& achievementId, const MetricParameters& parameters = {});

private:
    void OnDependenciesChecked(AnalyticsStatus status);
    /// Writes `additions` into the reporter's parameters first.
    void LogEventWith(const std::string& eventName, const MetricParameters& parameters,
                      const ValueDictionary& additions);
    /// Only once the service is ready. What it throws is logged as a failure to do `what`.
    void UseService(const std::string& what, const std::function<void(AnalyticsService&)>& action) const;

    Callback<> onReady;
    bool isInitialized = false;
};

} // namespace Pellory
