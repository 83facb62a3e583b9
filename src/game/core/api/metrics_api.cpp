/*
 * Sends events one at a time as separate parameters, or several as one JSON text. Both ways share
 * the same call options, and no caller learns whether an event arrived.
 */
#include "game/core/api/metrics_api.h"

#include "game/core/split_tests/experiment_event.h"
#include "game/core/stores/time_sync_store.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

constexpr RemoteCallOptions backgroundCall{.retry = true, .useExistingConnection = true};

} // namespace

void MetricsAPI::SendExperimentEvent(const std::string& eventName, const Value& additionalData,
                                     std::optional<int64_t> timestamp) {
    const auto now = SaturatingCast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp());
    // Only a null `timestamp` is replaced by the current time: 0 is sent as 0.
    const DictionaryRef data{{"event_name", eventName},
                             {"timestamp", timestamp.value_or(now)},
                             {"data_type", ExperimentEvent::DataType::Json},
                             {"data", additionalData}};
    Call("game/metrics/send_experiment_event", data, /*success=*/{}, /*failure=*/{}, backgroundCall);
}

void MetricsAPI::SendExperimentEvents(const ListRef& events) {
    // The whole list goes into one parameter as JSON text, not as a nested list.
    if (!events.IsEmpty())
        Call("game/metrics/send_experiment_events", {{"events", Json::Write(events, {.indented = true})}},
             /*success=*/{}, /*failure=*/{}, backgroundCall);
}

} // namespace Pellory
