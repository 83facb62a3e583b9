#include "localserver/cast/deeds.h"
#include "localserver/cast/households.h"
#include "localserver/cast/small_talk.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/players/profiles.h"
#include "localserver/research/requirements.h"

// Aspen is a neighbour who competes with players for the highest status in the city. The story asks the player to reach
// the first place. When they have reached it, Aspen tries to overtake them: she gives dinner parties, which raise her
// status. The player wins when they are first after these parties. From then on, Aspen regularly tries to overtake
// them.

namespace LocalServer {
namespace {

constexpr int secondsBetweenLooks = 600;
constexpr int hostess = 900008;
constexpr const char* party = "pellory.dinner_party";
/// The ids of two conversations about Aspen, who competes with the player for the highest status. In `musicId`, the
/// player hears about her parties, which raise her status. In `feastId`, they hear that they have won.
constexpr int musicId = 927, feastId = 935;
/// Aspen gives parties to raise her status above the player's. This is the maximum number at once. If she needs more to
/// overtake the player, the player stays first.
constexpr int64_t partiesAtMost = 6;
/// The highest number of additional parties that Aspen gives when she overtakes a player's status for the first time.
/// With them, she stays ahead for a while.
constexpr int64_t partiesToSpare = 4;

/// Returns how many parties Aspen must give until her status is higher than the player's. 0 if it already is.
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

/// Makes Aspen give her first parties when the player has heard the conversation about them. The parties raise her
/// status above the player's. She gives them during the call that reports the conversation, because the player wins if
/// they still have the highest status after it.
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
