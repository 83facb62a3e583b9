#include "localserver/cast/deeds.h"
#include "localserver/cast/households.h"
#include "localserver/cast/small_talk.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/players/profiles.h"
#include "localserver/research/requirements.h"

// Aspen is used to being the first in the city. Whoever overtakes her has to expect a dinner party, or several: as soon
// as the story asks for the first place, which is won by overtaking her once more, and then again and again.

namespace LocalServer {
namespace {

constexpr int secondsBetweenLooks = 600;
constexpr int hostess = 900008;
constexpr const char* party = "pellory.dinner_party";
/// What is said of her first parties, and to whoever has won the first place.
constexpr int musicId = 927, feastId = 935;
/// Then her savings are gone, and the city is the player's.
constexpr int64_t partiesAtMost = 6;
/// With the first she means to stay ahead.
constexpr int64_t partiesToSpare = 4;

/// How many it takes to be the first again.
int64_t PartiesToCatchUp(const Player& player) {
    const int64_t lead = StatusOf(player) - StatusOf({player.state, hostess});
    const Value& fame = World::Setting("products").Get(party).Get("contents").AsList().Get(0);
    return lead < 0 ? 0 : lead / fame.Get("amount").As<int64_t>() + 1;
}

void GiveParties(State& state, int64_t count) {
    const Player aspen(state, hostess);
    BalanceSavings(aspen);
    Perform(aspen, "game/purchase/buy_local_store_product/", {{"product_id", party}, {"product_count", count}});
    Perform(aspen, "game/message/v2/send_global_message/", {{"message", NextRemark(state, "party")}});
}

/// At once, before anybody is found to be the first.
void AnswerChallenger(Call& call, const Player& player) {
    if (call.Int("conversation_id") == musicId)
        GiveParties(call.state, std::min(PartiesToCatchUp(player) + partiesToSpare, partiesAtMost));
}

void LookAtBoard(State& state) {
    int64_t parties = 0;
    for (const Player& player : Player::Playing(state)) {
        if (LevelOf(player, feastId) > 0)
            parties = std::max(parties, PartiesToCatchUp(player));
    }
    if (!state.isQuiet && parties > 0 && parties <= partiesAtMost)
        GiveParties(state, parties);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("rivalry", secondsBetweenLooks, LookAtBoard);
    game.AddConsequence("game/conversation/complete_conversation/", AnswerChallenger);
});

} // namespace
} // namespace LocalServer
