#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

// What a player has who has none of these things. A feature that knows better adds the call.
constexpr std::pair<const char*, const char*> polls[] = {
    {"game/poll/research/", R"({"researches": [], "user_requirements": {}})"},
    {"game/poll/entity_action_records/", R"({"entity_action_records": []})"},
    {"game/poll/iap_subscriptions/", R"({"user_subscriptions": {}})"},
    {"game/nonessential/poll_shard_realm_state/", R"({"world_state": {}})"},
    // All that it asks for is the "server_time" of every answer.
    {"game/nonessential/ping/", "{}"},
};

const Feature feature([](Game& game) {
    for (const auto& [path, members] : polls)
        game.AddFallback(path, members);
});

} // namespace
} // namespace LocalServer
