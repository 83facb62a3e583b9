/*
 * Registers a call to enable and one to disable notifications for each service. They add or remove
 * a token in the player's `push_tokens`, with the service as its value.
 */
#include "localserver/features/features.h"
#include "localserver/routes.h"

namespace LocalServer {

// Tokens are only remembered; no message is ever sent.
void AddPush(Routes& routes) {
    for (const std::string service : {"gcm", "apns"}) {
        // Captured by value, as the loop's variable is gone when the call arrives.
        routes.Add("game/push_notification/" + service + "/enable/", [service](Call& call) {
            DictionaryAt(call.Player(), "push_tokens").Set(call.Text("token"), service);
        });
        routes.Add("game/push_notification/" + service + "/disable/",
                   [](Call& call) { DictionaryAt(call.Player(), "push_tokens").Remove(call.Text("token")); });
    }
}

} // namespace LocalServer
