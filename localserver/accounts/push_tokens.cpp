#include "localserver/common/written.h"
#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

constexpr const char* tokensKey = "push_tokens";
constexpr int maxTokenLength = 4096;
/// How many tokens for push notifications a player can have. Each device has its own. If there are more, the oldest
/// token is removed.
constexpr int maxTokens = 10;

void SaveToken(const Player& player, const std::string& token, const std::string& service) {
    const DictionaryRef tokens = player.Rows(tokensKey);
    // Moves a known token to the end, since the oldest token is at the front.
    tokens.Remove(token);
    tokens.Set(token, service);
    if (tokens.Count() > maxTokens)
        tokens.Remove(tokens.Keys().front());
}

// The server only saves the tokens for push notifications. It never sends such a notification.
const Feature feature([](Game& game) {
    for (const std::string service : {"gcm", "apns"}) {
        game.AddCall("game/push_notification/" + service + "/enable/", [service](Call& call, const Player& player) {
            SaveToken(player, WrittenText(call, "token", maxTokenLength), service);
        });
        game.AddCall("game/push_notification/" + service + "/disable/",
                     [](Call& call, const Player& player) { player.Rows(tokensKey).Remove(call.Text("token")); });
    }
    game.OnDeletedPlayer([](const Player& player) { player.Saved().Remove(tokensKey); });
});

} // namespace
} // namespace LocalServer
