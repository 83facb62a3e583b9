#include "localserver/cast/deeds.h"
#include "localserver/cast/small_talk.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/players/profiles.h"
#include "localserver/research/requirements.h"

// Aspen is used to being the first in the city. Whoever overtakes her has to expect a dinner party, or several.

namespace LocalServer {
namespace {

constexpr int secondsBetweenLooks = 600;
constexpr int hostess = 900008;
constexpr const char* party = "pellory.dinner_party";
/// What is said to whoever is the first, for the first time.
constexpr int feastId = 935;
/// Then her savings are gone, and the city is the player's.
constexpr int64_t partiesAtMost = 6;

/// How many it takes to be the first again.
int64_t PartiesToCatchUp(const Player& player) {
    const int64_t lead = StatusOf(player) - StatusOf({player.state, hostess});
    const Value& fame = World::Setting("products").Get(party).Get("contents").AsList().Get(0);
    return lead < 0 ? 0 : lead / fame.Get("amount").As<int64_t>() + 1;
}

void LookAtBoard(State& state) {
    int64_t parties = 0;
    for (const Player& player : Player::Connected(state)) {
        if (LevelOf(player, feastId) > 0)
            parties = std::max(parties, PartiesToCatchUp(player));
    }
    if (parties == 0 || parties > partiesAtMost)
        return;
    const Player aspen(state, hostess);
    ScheduleDeed(aspen, 0, "game/purchase/buy_local_store_product/",
                 {{"product_id", party}, {"product_count", parties}});
    ScheduleDeed(aspen, 0, "game/message/v2/send_global_message/", {{"message", NextRemark(state, "party")}});
}

const Feature feature([](Game& game) { game.AddRecurringEvent("rivalry", secondsBetweenLooks, LookAtBoard); });

} // namespace
} // namespace LocalServer
