/*
 * Gives the game one shared entry point for metrics. A report goes to the shared delegate, which
 * reads the registered drivers back through Drivers and calls them. Report wraps these calls, so a
 * driver that throws a standard exception costs a log entry and doesn't interrupt the caller. The
 * drivers and the delegate are static state, which Reset puts back at shutdown.
 */
#include "app/metrics/shared_metrics_manager.h"

#include "app/base_application.h"
#include "app/stores/base_records.h"
#include "engine/frame/frame_loop.h"
#include "foundation/logging/logging.h"
#include "net/remote_client.h"

namespace Nuvo {
namespace {

Dictionary<std::string, Ref<IBaseMetricsDriver>> services;

void Reset() {
    services.Clear();
    SharedMetricsManager::del = New<BaseMetricsDelegate>();
}

// The variable exists only for its initialiser, which registers Reset when the program loads.
// Without it, the drivers and the delegate would outlive the shutdown.
[[maybe_unused]] const bool resetsAtShutdown = FrameLoop::OnShutdown().Add(Reset);

/// Runs `report`. If it throws an exception, logs this. `subject` replaces the placeholder in `failureMessage`.
void Report(const std::function<void()>& report, std::string_view failureMessage, const Value& subject = {}) {
    // Only exceptions derived from std::exception are caught; others reach the caller.
    try {
        report();
    } catch (const std::exception& error) {
        Logging::LogException(error, failureMessage, subject);
    }
}

} // namespace

// Reset puts a plain delegate here again, so another one assigned to this lasts only until the
// shutdown.
Ref<BaseMetricsDelegate> SharedMetricsManager::del = New<BaseMetricsDelegate>();

SharedMetricsManager::SharedMetricsManager() {
    // The application must have created its client before this runs, because GetRemoteClient
    // throws until then.
    BaseApplication::Instance().GetRemoteClient().AddResponseHook("user", {this, &SharedMetricsManager::OnUser});
}

void SharedMetricsManager::OnUser(const Ref<GameUser>& user) {
    // Without a user, the drivers keep the ID they already have.
    if (user)
        SetUserId(user->userId);
}

void SharedMetricsManager::RegisterDriver(const std::string& name, Ref<IBaseMetricsDriver> driver) {
    // Registering a second driver under the same name replaces the first.
    services.Set(name, std::move(driver));
}

std::vector<Ref<IBaseMetricsDriver>> SharedMetricsManager::Drivers() {
    return services.Values();
}

void SharedMetricsManager::SetUserId(int userId) {
    Report([&] { del->SetUserId(userId); }, "SharedAnalyticsManager: Exception setting user id {0}", userId);
}

void SharedMetricsManager::LogEvent(const std::string& eventName, const MetricParameters& parameters) {
    Report([&] { del->LogEvent(eventName, parameters); }, "SharedAnalyticsManager: Exception logging event {0}",
           eventName);
}

void SharedMetricsManager::LogError(const std::string& errorKey, const MetricParameters& additionalParameters) {
    Report([&] { del->LogError(errorKey, additionalParameters); },
           "SharedAnalyticsManager: Exception logging event {0}", errorKey);
}

void SharedMetricsManager::LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) {
    Report([&] { del->LogScreen(screenName, additionalParameters); },
           "SharedAnalyticsManager: Exception logging screen event {0}", screenName);
}

void SharedMetricsManager::LogLevelUp(int newLevel, const MetricParameters& additionalParameters) {
    Report([&] { del->LogLevelUp(newLevel, additionalParameters); },
           "SharedAnalyticsManager: Exception logging level up event {0}", newLevel);
}

void SharedMetricsManager::LogAdRevenue(double amount, const std::string& currencyCode,
                                        const MetricParameters& adInfoParameters) {
    Report([&] { del->LogAdRevenue(amount, currencyCode, adInfoParameters); },
           "SharedAnalyticsManager: Exception logging ad revenue");
}

} // namespace Nuvo
