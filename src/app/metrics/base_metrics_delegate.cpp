/*
 * Fans each metrics report out to the registered drivers. The public functions first write the
 * report to the debug log, then hand their arguments to CallDrivers with the matching driver
 * function. The drivers come from SharedMetricsManager, which also calls these functions and logs
 * the standard exceptions that a driver throws.
 */
#include "app/metrics/base_metrics_delegate.h"

#include "app/metrics/shared_metrics_manager.h"
#include "foundation/logging/logging.h"
#include "foundation/utility/base_utility.h"
#include "platform/build_info.h"

namespace Nuvo {
namespace {

template <class Method, class... Args>
void CallDrivers(Method method, const Args&... arguments) {
    // Drivers returns a list of its own, so a driver that is registered during a report doesn't
    // disturb this loop, and first receives the next report.
    for (const Ref<IBaseMetricsDriver>& driver : SharedMetricsManager::Drivers())
        (*driver.*method)(arguments...);
}

} // namespace

void BaseMetricsDelegate::SetUserId(int userId) {
    // The log comes first, so that it shows the report even if a driver throws.
    LogDebug("SetUserId", /*parameters=*/{}, {userId});
    CallDrivers(&IBaseMetricsDriver::SetUserId, userId);
}

void BaseMetricsDelegate::LogEvent(const std::string& eventName, const MetricParameters& parameters) {
    LogDebug("Event", parameters, {eventName});
    CallDrivers(&IBaseMetricsDriver::LogEvent, eventName, parameters);
}

void BaseMetricsDelegate::LogError(const std::string& errorKey, const MetricParameters& additionalParameters) {
    LogDebug("Error", additionalParameters, {errorKey});
    CallDrivers(&IBaseMetricsDriver::LogError, errorKey, additionalParameters);
}

void BaseMetricsDelegate::LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) {
    LogDebug("Screen", additionalParameters, {screenName});
    CallDrivers(&IBaseMetricsDriver::LogScreen, screenName, additionalParameters);
}

void BaseMetricsDelegate::LogLevelUp(int newLevel, const MetricParameters& additionalParameters) {
    LogDebug("LevelUp", additionalParameters, {newLevel});
    CallDrivers(&IBaseMetricsDriver::LogLevelUp, newLevel, additionalParameters);
}

void BaseMetricsDelegate::LogAdRevenue(double amount, const std::string& currencyCode,
                                       const MetricParameters& adInfoParameters) {
    LogDebug("AdRevenue", adInfoParameters, {amount, currencyCode});
    CallDrivers(&IBaseMetricsDriver::LogAdRevenue, amount, currencyCode, adInfoParameters);
}

void BaseMetricsDelegate::LogDebug(std::string_view name, const MetricParameters& parameters,
                                   std::initializer_list<Value> args) const {
    // Returns before the texts are built, so other builds don't spend time on them.
    if (!IsDebugBuild())
        return;
    std::vector<std::string> texts;
    for (const Value& argument : args)
        texts.push_back(argument.ToString());
    // For user ID 42, this logs the type SetUserId, the args 42 and empty parameters. The
    // parameters may be null, so they are tested before use.
    Logging::Log("{0}: Analytics logging type: {1} args: {2} parameters: {3}", Logging::GetLogPrefix(this), name,
                 Join(texts, ","), parameters ? BaseUtility::DictToString(*parameters) : "");
}

} // namespace Nuvo
