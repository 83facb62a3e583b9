#include "localserver/features/features.h"
#include "localserver/routes.h"

namespace LocalServer {
namespace {

/// Only how often each event has happened is kept.
void Count(const Call& call, const std::string& eventName) {
    Value& count = call.state.Table("metrics")[eventName];
    count = count.AsOr<int64_t>() + 1;
}

/// A key is the event's name, then its parameters.
void CountKey(Call& call) {
    const std::string key = call.Text("key");
    Count(call, key.substr(0, key.find("__")));
}

void CountBatch(Call& call) {
    for (const Value& event : call.ParsedJson("events").AsList())
        Count(call, "experiment/" + event.Get("event_name").AsText());
}

} // namespace

void AddMetrics(Routes& routes) {
    routes.Add("game/metrics/android/event/", CountKey, Access::Anyone);
    routes.Add("game/metrics/send_experiment_events", CountBatch, Access::Anyone);
    routes.Add(
        "game/metrics/send_experiment_event", [](Call& call) { Count(call, "experiment/" + call.Text("event_name")); },
        Access::Anyone);
}

} // namespace LocalServer
