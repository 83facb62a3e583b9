/*
 * The driver's constructor starts the service, so the user id, sent as decimal text, comes after
 * that start.
 */
#include "game/boot/metrics/attribution_metrics_driver.h"

#include "platform/device/attribution_service.h"

namespace Pellory {

AttributionMetricsDriver::AttributionMetricsDriver() {
    AttributionService::Current().Start();
}

void AttributionMetricsDriver::SetUserId(int userId) {
    AttributionService::Current().SetCustomUserId(std::to_string(userId));
}

} // namespace Pellory
