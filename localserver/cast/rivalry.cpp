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

constexpr int secondsBetweenChecks = 600;
constexpr int aspenId = 900008;
constexpr const char* partyProductId = "pellory.dinner_party";
/// The ids of two conversations. In `partiesConversationId`, the player hears that Aspen is giving a party to raise her
/// status. In `victoryConversationId`, they hear that they are first in the city.
constexpr int partiesConversationId = 927, victoryConversationId = 935;
/// Aspen gives parties to raise her status above the player's. This is the maximum number at once. If she would need
/// more, she doesn't overtake the player.
constexpr int64_t maxParties = 6;
/// The highest number of additional parties that Aspen gives when she overtakes a player's status for the first time.
/// They increase her lead.
constexpr int64_t additionalParties = 4;

/// Returns how many parties Aspen must give until her status is higher than the player's. 0 if it already is.
int64_t PartiesToOvertake(const Player& player) {
    const int64_t lead = StatusOf(player) - StatusOf({player.state, aspenId});
    const Value& statusReward = World::Setting("products").Get(partyProductId).Get("contents").AsList().Get(0);
    const auto statusPerParty = statusReward.Get("amount").As<int64_t>();
    return lead < 0 ? 0 : lead / statusPerParty + 1;
}

void GiveParties(State& state, int64_t count) {
    const Player aspen(state, aspenId);
    ResetResources(aspen);
    Perform(aspen, "game/purchase/buy_local_store_product/",
            {{"product_id", partyProductId}, {"product_count", count}});
    Perform(aspen, "game/message/v2/send_global_message/", {{"message", NextRemark(state, "party")}});
}

/// Makes Aspen give parties when the player has heard the conversation about them. She gives them during the call that
/// reports the conversation, because the player wins if they still have the highest status after it.
void OvertakeFirstTime(Call& call, const Player& player) {
    if (call.Int("conversation_id") == partiesConversationId)
        GiveParties(call.state, std::min(PartiesToOvertake(player) + additionalParties, maxParties));
}

/// Makes Aspen give dinner parties, until her status is higher than that of all active players who have beaten her
/// before. If she needs too many parties for this, she gives none.
void OvertakeActivePlayers(State& state) {
    int64_t neededParties = 0;
    for (const Player& player : Player::Playing(state)) {
        // `LevelOf` returns the level of a requirement. A player who has heard the conversation about the victory has
        // the requirement with the same id.
        const bool hasBeatenAspen = LevelOf(player, victoryConversationId) > 0;
        if (hasBeatenAspen)
            neededParties = std::max(neededParties, PartiesToOvertake(player));
    }
    if (!state.isQuiet && neededParties > 0 && neededParties <= maxParties)
        GiveParties(state, neededParties);
}

const Feature feature([](Game& game) {
    game.AddRecurringEvent("rivalry", secondsBetweenChecks, OvertakeActivePlayers);
    game.AddConsequence("game/conversation/complete_conversation/", OvertakeFirstTime);
});

} // namespace
} // namespace LocalServer
