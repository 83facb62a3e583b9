/*
 * Starts the metrics in two steps. The game's own driver is set up in any case, the others only if
 * the server configuration enables metrics. When the analytics driver reports that it is ready,
 * the application keeps its default app and starts crash reporting.
 */
#include "game/core/metrics/analytics_metrics_driver.h"
#include "game/core/metrics/attribution_metrics_driver.h"
#include "game/core/metrics/client_metrics_driver.h"
#include "game/core/metrics/crash_report_helper.h"
#include "game/core/metrics/pellory_metrics_driver.h"
#include "game/core/metrics/pellory_metrics_manager.h"
#include "game/core/pellory_application.h"
#include "net/remote_client_configuration.h"

namespace Pellory {

void PelloryApplication::InitializeMetrics() {
    metricsManager = New<PelloryMetricsManager>();
    metricsManager->Initialize({New<PelloryMetricsDriver>()});
    if (!ServerConfiguration()->metricsEnabled)
        return;
    const Callback<> onReady{this, &PelloryApplication::OnAnalyticsReady};
    metricsManager->Initialize(
        {New<ClientMetricsDriver>(), New<AttributionMetricsDriver>(), New<AnalyticsMetricsDriver>(onReady)});
}

// Setting the app is what lets IsAnalyticsServiceEnabled return true. Without metrics, this
// callback is never handed out.
void PelloryApplication::OnAnalyticsReady() {
    analyticsApp = AnalyticsService::Current().DefaultApp();
    crashReportHelper = New<CrashReportHelper>();
    crashReportHelper->InitializeCrashReporting();
}

} // namespace Pellory
