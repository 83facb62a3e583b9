/*
 * Turns the game's reports into events for the analytics service, once that service has said that
 * it is available. The constructor starts an asynchronous check, whose answer reaches
 * OnDependenciesChecked on the main thread and sets isInitialized. Most named reports pass through
 * LogEventWithAdditions, which merges in their own values, then through LogEvent, which converts
 * the values, and finally through UseService, which makes the call and logs exceptions. Errors and
 * reports without values of their own go straight to LogEvent.
 */
#include "game/boot/metrics/analytics_metrics_driver.h"

#include "engine/frame/main_thread.h"
#include "foundation/logging/logging.h"
#include "runtime/unicode.h"

namespace Pellory {
namespace {

// Reduces a value to null, a double, a 64-bit integer or text. Reals are tested before integers,
// so 3.0 goes out as a double and not as 3. Whatever is neither becomes text, cut to its first 100
// UTF-16 units: a text of 250 Latin letters loses the last 150.
Value ToServiceValue(const Value& value) {
    if (value.IsNull())
        return value;
    if (value.IsReal())
        return value.As<double>();
    if (const std::optional<int64_t> number = value.TryAs<int64_t>())
        return *number;
    return Utf16Substring(value.ToString(), 0, AnalyticsMetricsDriver::MAX_PARAMETER_VALUE_LENGTH);
}

} // namespace

AnalyticsMetricsDriver::AnalyticsMetricsDriver(Callback<> onReady) : onReady(std::move(onReady)) {
    const Callback<void(AnalyticsStatus)> onChecked{this, &AnalyticsMetricsDriver::OnDependenciesChecked};
    try {
        // The answer is posted rather than handled in place, so isInitialized and onReady are only
        // touched on the main thread, and not while this constructor is still running. If the
        // check itself throws, the driver stays uninitialised and drops its reports.
        AnalyticsService::Current().CheckAndFixDependencies(
            [onChecked](AnalyticsStatus status) { MainThread::Post([onChecked, status] { onChecked(status); }); });
    } catch (const std::exception& error) {
        Logging::LogError("{0}: Could not check the analytics service: {1}", Logging::GetLogPrefix(this), error.what());
    }
}

void AnalyticsMetricsDriver::OnDependenciesChecked(AnalyticsStatus status) {
    if (status != AnalyticsStatus::Available) {
        Logging::LogError("{0}: The analytics service is not ready: {1}", Logging::GetLogPrefix(this), status);
        return;
    }
    AnalyticsService& service = AnalyticsService::Current();
    Logging::Log("{0}: The analytics service is ready: {1}", Logging::GetLogPrefix(this), service.DefaultApp()->name);
    service.SetCollectionEnabled(true);
    // This must be set before onReady runs, because UseService would otherwise drop the reports
    // that onReady makes.
    isInitialized = true;
    onReady.InvokeIfSet();
}

void AnalyticsMetricsDriver::UseService(const std::string& what,
                                        const std::function<void(AnalyticsService&)>& action) const {
    try {
        // A call that comes too early is skipped without a log entry, since that is normal during
        // the start. Only exceptions from the action are logged.
        if (isInitialized)
            action(AnalyticsService::Current());
    } catch (const std::exception& error) {
        Logging::LogError("{0}: Could not {1}: {2}", Logging::GetLogPrefix(this), what, error.what());
    }
}

void AnalyticsMetricsDriver::SetUserId(int userId) {
    // The id isn't remembered. If it is set before the service is ready, it has to be set again
    // afterwards, for example from onReady.
    UseService("set the user id", [&](AnalyticsService& service) { service.SetUserId(std::to_string(userId)); });
}

void AnalyticsMetricsDriver::SetUserProperty(const std::string& propertyName, const std::string& propertyValue) {
    UseService("set a user property",
               [&](AnalyticsService& service) { service.SetUserProperty(propertyName, propertyValue); });
}

void AnalyticsMetricsDriver::LogEvent(const std::string& eventName, const MetricParameters& parameters) {
    // The converted values go into a new dictionary, so the caller's dictionary keeps its full
    // texts and original types for other drivers.
    const DictionaryRef convertedParameters;
    for (const auto& [name, value] : parameters.value_or(DictionaryRef()))
        convertedParameters.Add(name, ToServiceValue(value));
    UseService(Format("log the event {0} with {1}", eventName, Value(convertedParameters).ToString()),
               [&](AnalyticsService& service) { service.LogEvent(eventName, convertedParameters); });
}

// The additions also appear in the caller's dictionary, because a `DictionaryRef` shares its content.
void AnalyticsMetricsDriver::LogEventWithAdditions(const std::string& eventName, const MetricParameters& parameters,
                                                   const DictionaryRef& additions) {
    // Returning here, and not only in UseService, leaves the caller's dictionary untouched when
    // nothing will be sent.
    if (!isInitialized)
        return;
    const DictionaryRef allParameters = parameters.value_or(DictionaryRef());
    // Set lets the driver's own value win over a caller's entry of the same name: LogLevelUp(12)
    // with a parameter "level" of 3 reports 12.
    for (const auto& [name, value] : additions)
        allParameters.Set(name, value);
    LogEvent(eventName, allParameters);
}

void AnalyticsMetricsDriver::LogError(const std::string& errorKey, const MetricParameters& additionalParameters) {
    // The key becomes part of the event name, so "timeout" is logged as the event "Error_timeout",
    // with the caller's parameters unchanged.
    LogEvent("Error_" + errorKey, additionalParameters);
}

void AnalyticsMetricsDriver::LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) {
    LogEventWithAdditions("ViewedScreen", additionalParameters, {{"ScreenName", screenName}});
}

void AnalyticsMetricsDriver::LogLevelUp(int newLevel, const MetricParameters& additionalParameters) {
    LogEventWithAdditions("level_up", additionalParameters, {{"level", newLevel}});
}

void AnalyticsMetricsDriver::LogAdRevenue(double amount, const std::string& currencyCode,
                                          const MetricParameters& adInfoParameters) {
    LogEventWithAdditions("ad_impression", adInfoParameters, {{"value", amount}, {"currency", currencyCode}});
}

void AnalyticsMetricsDriver::LogJoinGroup(int64_t groupId, const MetricParameters& parameters) {
    LogEventWithAdditions("join_group", parameters, {{"group_id", groupId}});
}

void AnalyticsMetricsDriver::LogPresentOffer(const std::string& itemId, const MetricParameters& parameters) {
    LogEventWithAdditions("view_item", parameters, {{"item_id", itemId}});
}

void AnalyticsMetricsDriver::LogPurchase(const std::string& /*productId*/, float amount,
                                         const std::string& currencyCode,
                                         const std::optional<std::string>& transactionId,
                                         const MetricParameters& parameters) {
    const DictionaryRef purchase{{"currency", currencyCode}, {"value", amount}};
    // Without a transaction id the entry is left out altogether, rather than sent as null or as an
    // empty text.
    if (transactionId)
        purchase.Add("transaction_id", *transactionId);
    LogEventWithAdditions("purchase", parameters, purchase);
}

void AnalyticsMetricsDriver::LogTutorialStage(int stageId, const MetricParameters& parameters) {
    LogEventWithAdditions("CompletedTutorialStage", parameters, {{"TutorialStageID", stageId}});
}

void AnalyticsMetricsDriver::LogUnlockedAchievement(const std::string& achievementId,
                                                    const MetricParameters& parameters) {
    LogEventWithAdditions("unlock_achievement", parameters, {{"achievement_id", achievementId}});
}

} // namespace Pellory
