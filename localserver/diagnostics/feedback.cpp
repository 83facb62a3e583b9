/*
 * Logs a debug report from a client as a console warning with the user's id, and saves nothing.
 */
#include "localserver/core/feature.h"
#include "runtime/console.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

const Feature feature([](Game& game) {
    game.AddCall("game/feedback/debug_info/", [](Call& call) {
        Console::LogWarning(Format("Debug report from user {0}: {1}", call.UserId(), call.Text("debug_info")));
    });
});

} // namespace
} // namespace LocalServer
