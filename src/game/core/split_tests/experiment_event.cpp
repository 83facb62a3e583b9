/*
 * Builds an event for split tests and stamps it with the server's time on construction, so a later
 * sending doesn't change the timestamp.
 */
#include "game/core/split_tests/experiment_event.h"

#include "game/core/stores/time_sync_store.h"
#include "runtime/format.h"
#include "runtime/numeric.h"

namespace Pellory {

ExperimentEvent::ExperimentEvent(std::string eventName, DataType dataType, const Value& additionalData)
    : eventName(std::move(eventName)), dataType(dataType),
      timestamp(SaturatingCast<int64_t>(TimeSyncStore::Instance().CurrentServerTimestamp())) {
    // Without additional data, the optional text stays unset. Otherwise even a plain string
    // becomes JSON, so abc is stored with quotation marks around it.
    if (!additionalData.IsNull())
        data = Json::Write(additionalData);
}

void ExperimentEvent::Describe(Fields<ExperimentEvent>& fields) {
    fields.Add("event_name", &ExperimentEvent::eventName)
        .Add("data_type", &ExperimentEvent::dataType)
        .Add("data", &ExperimentEvent::data)
        .Add("timestamp", &ExperimentEvent::timestamp);
}

std::string ExperimentEvent::ToString() const {
    return Format("ExperimentEvent(eventName={0}, dataType={1}, data={2}, timestamp={3})", eventName, dataType, data,
                  timestamp);
}

} // namespace Pellory
