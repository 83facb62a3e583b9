#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

void CheckEvents(Call& call) {
    call.Parsed<std::vector<DictionaryRef>>("events");
}

// Clients send usage statistics with the calls below. The server checks the parameters but saves nothing, since nobody
// reads the statistics here, and anybody can send them without a login.
const Feature feature([](Game& game) {
    game.AddCall("game/metrics/android/event/", [](Call& call) { call.Text("key"); }, Access::Anyone);
    game.AddCall("game/metrics/send_experiment_event", [](Call& call) { call.Text("event_name"); }, Access::Anyone);
    game.AddCall("game/metrics/send_experiment_events", CheckEvents, Access::Anyone);
});

} // namespace
} // namespace LocalServer
