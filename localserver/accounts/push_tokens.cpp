#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

// Tokens are only remembered; no message is ever sent.
const Feature feature([](Game& game) {
    for (const std::string service : {"gcm", "apns"}) {
        game.AddCall("game/push_notification/" + service + "/enable/", [service](Call& call, const Player& player) {
            player.Rows("push_tokens").Set(call.Text("token"), service);
        });
        game.AddCall("game/push_notification/" + service + "/disable/",
                     [](Call& call, const Player& player) { player.Rows("push_tokens").Remove(call.Text("token")); });
    }
});

} // namespace
} // namespace LocalServer
