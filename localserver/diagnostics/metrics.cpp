#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

/// Only how often each event has happened is kept.
void Count(const Call& call, const std::string& eventName) {
    Value& count = call.state.Document("global", "metrics")[eventName];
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

const Feature feature([](Game& game) {
    game.AddCall("game/metrics/android/event/", CountKey, Access::Anyone);
    game.AddCall("game/metrics/send_experiment_events", CountBatch, Access::Anyone);
    game.AddCall(
        "game/metrics/send_experiment_event", [](Call& call) { Count(call, "experiment/" + call.Text("event_name")); },
        Access::Anyone);
});

} // namespace
} // namespace LocalServer
