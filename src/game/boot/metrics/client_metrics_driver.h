#pragma once

#include "app/metrics/metrics_driver.h"
#include "engine/frame/routine.h"

namespace Pellory {

struct ExperimentEvent;

/// Collects events and screen views, and sends them in batches if the game server wants them. Adds facts about the
/// player to the parameters of each event, such as their resources. The metrics drivers that receive the event after
/// this one get the same parameters, so they report these facts, too.
class ClientMetricsDriver : public SilentMetricsDriver {
public:
    static constexpr const char* DRIVER_NAME = "ClientMetrics";
    static constexpr const char* EVENT_PREFIX_UI_VIEW_ENTER = "ui_view_enter_";

    /// The application object and `CoroutineRunner` must already exist.
    ClientMetricsDriver();

    std::string GetDriverName() const override { return DRIVER_NAME; }
    void LogEvent(const std::string& eventName, const MetricParameters& parameters) override;
    void LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) override;

    /// Sends the event immediately, without waiting for the next batch.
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
