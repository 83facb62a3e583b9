/*
 * Answers a client's debug report by logging its text as a console warning, together with the
 * sender's user id.
 */
#include "localserver/features/features.h"
#include "localserver/routes.h"
#include "runtime/console.h"
#include "runtime/format.h"

namespace LocalServer {

void AddFeedback(Routes& routes) {
    routes.Add("game/feedback/debug_info/", [](Call& call) {
        Console::LogWarning(Format("Debug report from user {0}: {1}", call.UserId(), call.Text("debug_info")));
    });
}

} // namespace LocalServer
