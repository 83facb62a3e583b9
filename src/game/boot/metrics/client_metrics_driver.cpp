/*
 * Queues events together with a snapshot of the player's state, and hands the queue to MetricsAPI
 * at intervals. LogEvent and LogScreen both end in LogExperimentEvent, which fills
 * experimentEvents; FlushPeriodically empties it through FlushExperimentEvents. The received
 * configuration decides whether a batch is sent and how long to wait between flushes. Pausing the
 * application flushes once and stops the loop, and resuming starts it again.
 */
#include "game/boot/metrics/client_metrics_driver.h"

#include "app/base_application.h"
#include "foundation/routines/coroutine_runner.h"
#include "game/core/api/metrics_api.h"
#include "game/core/split_tests/experiment_event.h"
#include "game/core/stores/config_store.h"
#include "game/home/model/city_service.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "game/realm/model/realm_store.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

/// Adds facts about the player and the client to the caller's `parameters`, and returns the result.
DictionaryRef AddUserProperties(const MetricParameters& parameters) {
    // This shares the caller's dictionary if there is one, so the facts below are written into it
    // and replace entries of the same name.
    const DictionaryRef data = parameters.value_or(DictionaryRef());
    const ResourceStore& resources = ResourceStore::Instance();
    // Amounts are rounded down and then limited to the 64-bit range: 1234.9 is reported as 1234,
    // and an amount too large for the type as its maximum.
    for (const auto& [type, resource] : resources.displayedResources)
        data.Set(Format("resource_{0}", type), SaturatingCast<int64_t>(std::floor(resource->amount)));
    for (const auto& [type, energy] : resources.userEnergy)
        data.Set(Format("energy_{0}", type), UserEnergyExtension::GetDisplayedAmount(*energy));
    data.Set("bank_points", BankStore::Instance().Points());
    if (const std::optional<int> level = CityService::GetTownhallLevel())
        data.Set("townhall_level", *level);
    data.Set("world_id", RealmStore::Instance().CurrentWorldId());
    data.Set("client_version", BaseApplication::Instance().ClientVersion());
    const std::string locale = BaseApplication::Instance().Locale();
    data.Set("client_locale", locale.empty() ? Value() : Value(locale));
    return data;
}

DictionaryRef ToBatchEntry(const ExperimentEvent& event) {
    // The type and the data are sent as a pair. If either is missing, both become null, so the
    // receiver never sees a type without data.
    const bool hasData = event.dataType != ExperimentDataType::None && event.data;
    return {{"event_name", event.eventName},
            {"timestamp", event.timestamp},
            {"data_type", hasData ? Value(event.dataType) : Value()},
            {"data", hasData ? Value(event.data) : Value()}};
}

/// Returns the configuration that the server has sent, or null if none has arrived yet.
Ref<GameConfig> ReceivedConfig() {
    return ConfigStore::TryInstance() ? ConfigStore::Instance().gameConfig.Val() : nullptr;
}

// Falls back to the default interval while no configuration has arrived or while flushing is
// switched off, so the loop keeps running and can notice a later change.
int FlushInterval() {
    const Ref<GameConfig> config = ReceivedConfig();
    return config && config->ExperimentEventsFlushEnabled() ? config->experimentEventsFlushInterval
                                                            : GameConfig::EXPERIMENT_EVENTS_FLUSH_INTERVAL_DEFAULT;
}

} // namespace

ClientMetricsDriver::ClientMetricsDriver() {
    BaseApplication& application = BaseApplication::Instance();
    application.OnApplicationPaused.Add({this, &ClientMetricsDriver::OnApplicationPaused});
    application.OnApplicationResumed.Add({this, &ClientMetricsDriver::StartFlushing});
    StartFlushing();
}

void ClientMetricsDriver::LogEvent(const std::string& eventName, const MetricParameters& parameters) {
    LogExperimentEvent(eventName, parameters);
}

void ClientMetricsDriver::LogScreen(const std::string& screenName, const MetricParameters& additionalParameters) {
    LogExperimentEvent(EVENT_PREFIX_UI_VIEW_ENTER + screenName, additionalParameters);
}

void ClientMetricsDriver::SendExperimentEvent(const std::string& eventName,
                                              const MetricParameters& additionalData) const {
    // This bypasses the queue and the configuration's flush switch. It also lacks the check in
    // LogExperimentEvent, so the stores must exist when it is called.
    MetricsAPI::SendExperimentEvent(eventName, AddUserProperties(additionalData));
}

void ClientMetricsDriver::LogExperimentEvent(const std::string& eventName, const MetricParameters& additionalData) {
    // Drops events that arrive during a restart, because the stores no longer exist then.
    if (ResourceStore::TryInstance())
        experimentEvents.push_back(
            New<ExperimentEvent>(eventName, ExperimentDataType::Json, AddUserProperties(additionalData)));
}

// While there is no configuration, the queue is left as it is: five events logged before it
// arrives are still there for the first flush after it.
void ClientMetricsDriver::FlushExperimentEvents() {
    const Ref<GameConfig> config = ReceivedConfig();
    if (!config)
        return;
    // The queue is emptied before the switch is checked, so unwanted events don't pile up in
    // memory.
    const std::vector<Ref<ExperimentEvent>> events = std::exchange(experimentEvents, {});
    // Drops the events if the server doesn't want them.
    if (!config->ExperimentEventsFlushEnabled())
        return;
    const ListRef batch;
    for (const Ref<ExperimentEvent>& event : events)
        batch.Add(ToBatchEntry(*event));
    MetricsAPI::SendExperimentEvents(batch);
}

void ClientMetricsDriver::StartFlushing() {
    CoroutineRunner::Instance().StartCoroutine({this, &ClientMetricsDriver::FlushPeriodically});
}

void ClientMetricsDriver::OnApplicationPaused() {
    // Flushing comes first, because a paused application may be ended by the system without
    // resuming, and the queue exists only in memory.
    FlushExperimentEvents();
    CoroutineRunner::Instance().StopCoroutine({this, &ClientMetricsDriver::FlushPeriodically});
}

Routine ClientMetricsDriver::FlushPeriodically() {
    // Waiting a frame keeps the first flush out of the constructor and out of the resume handler.
    co_await NextFrame();
    while (true) {
        FlushExperimentEvents();
        // The interval is read anew in each round, so a changed configuration takes effect once
        // the current wait is over.
        co_await Seconds(FlushInterval());
    }
}

} // namespace Pellory
