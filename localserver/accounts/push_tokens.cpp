#include "localserver/common/written.h"
#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

constexpr const char* tokensKey = "push_tokens";
constexpr int maxTokenLength = 4096;
/// One for each of a player's devices. The oldest makes room for another.
constexpr int tokensKept = 10;

void Remember(const Player& player, const std::string& token, const std::string& service) {
    const ValueDictionary tokens = player.Rows(tokensKey);
    tokens.Remove(token);
    tokens.Set(token, service);
    if (tokens.Count() > tokensKept)
        tokens.Remove(tokens.Keys().front());
}

// Tokens are only remembered; no message is ever sent.
const Feature feature([](Game& game) {
    for (const std::string service : {"gcm", "apns"}) {
        game.AddCall("game/push_notification/" + service + "/enable/", [service](Call& call, const Player& player) {
            Remember(player, Written(call, "token", maxTokenLength), service);
        });
        game.AddCall("game/push_notification/" + service + "/disable/",
                     [](Call& call, const Player& player) { player.Rows(tokensKey).Remove(call.Text("token")); });
    }
    game.OnDeletedPlayer([](const Player& player) { player.Saved().Remove(tokensKey); });
});

} // namespace
} // namespace LocalServer
