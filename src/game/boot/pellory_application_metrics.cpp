#include "game/boot/metrics/analytics_metrics_driver.h"
#include "game/boot/metrics/attribution_metrics_driver.h"
#include "game/boot/metrics/client_metrics_driver.h"
#include "game/boot/metrics/crash_report_helper.h"
#include "game/boot/metrics/pellory_metrics_driver.h"
#include "game/boot/metrics/pellory_metrics_manager.h"
#include "game/boot/pellory_application.h"
#include "net/remote_client_configuration.h"

namespace Pellory {

void PelloryApplication::InitializeMetrics() {
    metricsManager = New<PelloryMetricsManager>();
    // The game's own server receives events even if `metricsEnabled` is false.
    metricsManager->Initialize({New<PelloryMetricsDriver>()});
    if (!ServerConfiguration()->metricsEnabled)
        return;
    // The second call of `Initialize` keeps the first driver, and adds these.
    const Callback<> onReady{this, &PelloryApplication::OnAnalyticsReady};
    metricsManager->Initialize(
        {New<ClientMetricsDriver>(), New<AttributionMetricsDriver>(), New<AnalyticsMetricsDriver>(onReady)});
}

void PelloryApplication::OnAnalyticsReady() {
    analyticsApp = AnalyticsService::Current().DefaultApp();
    crashReportHelper = New<CrashReportHelper>();
    crashReportHelper->InitializeCrashReporting();
}

} // namespace Pellory
