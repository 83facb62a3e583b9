#pragma once

#include "app/metrics/metrics_driver.h"
#include "engine/frame/routine.h"

namespace Pellory {

struct ExperimentEvent;

/// Queues events and screen views, each with the player's state, and posts them to the game server in batches.
/// It writes that state into the reporter's own parameters, so later drivers see it too.
class ClientMetricsDriver : public SilentMetricsDriver {
public:
    static constexpr const char* DRIVER_NAME = "ClientMetrics";
    static constexpr const char* EVENT_PREFIX_UI_VIEW_ENTER = "ui_view_enter_";

    /// The application and the host of routines must exist.
    ClientMetricsDriver();

    std::string GetDriverName() const override { return DRIVER_NAME; }
    void LogEvent(const std::string& eventName, const MetricParameters& parameters) override;
    void LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) override;

    /// At once, past the queue.
    void SendExperimentEvent(const std::string& eventName, const MetricParameters& additionalData) const;

private:
    void LogExperimentEvent(const std::string& eventName, const MetricParameters& additionalData);
    void FlushExperimentEvents();

    void StartFlushing();
    void OnApplicationPaused();
    Routine FlushPeriodically();

    std::vector<Ref<ExperimentEvent>> experimentEvents;
};

} // namespace Pellory
