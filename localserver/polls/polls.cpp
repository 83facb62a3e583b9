#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

// The polls that no feature serves yet, with the members of their answers. A member gets the value that is saved for
// the player, or else the default value here. If a feature adds the call, the answer here is no longer used.
constexpr std::pair<const char*, const char*> polls[] = {
    {"game/poll/research/", R"({"researches": [], "user_requirements": {}})"},
    {"game/poll/entity_action_records/", R"({"entity_action_records": []})"},
    {"game/poll/iap_subscriptions/", R"({"user_subscriptions": {}})"},
    {"game/nonessential/poll_shard_realm_state/", R"({"world_state": {}})"},
    // The client only wants to know the "server_time", which every answer contains.
    {"game/nonessential/ping/", "{}"},
};

const Feature feature([](Game& game) {
    for (const auto& [path, members] : polls)
        game.AddDefaultAnswer(path, members);
});

} // namespace
} // namespace LocalServer
