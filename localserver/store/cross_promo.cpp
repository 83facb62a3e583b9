#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "runtime/format.h"

// The other games that the client advertises, from `data/server/cross_promos.json`, and the player's promo code for one
// of them.

namespace LocalServer {
namespace {

constexpr const char* campaignKey = "incoming_cross_promo_campaign";

const Value& Games() {
    return World::Setting("cross_promos");
}

void GetLastId(Call& call) {
    int64_t last = 0;
    for (const auto& [id, game] : Games().AsDictionary())
        last = std::max(last, game.Get("id").As<int64_t>());
    call.answer["last_cross_promo_id"] = last;
}

void GetGames(Call& call) {
    const ListRef games;
    for (const auto& [id, game] : Games().AsDictionary()) {
        const DictionaryRef record = game.DeepClone().AsDictionary();
        record.Remove("url"); // `GetLink` answers with it when the player chooses the game.
        games.Add(record);
    }
    call.answer["cross_promos"] = games;
}

void GetLink(Call& call) {
    const Value& game = Games().Get(ToText(call.Int("cross_promo_id")));
    if (game.IsNull())
        throw Refusal("This game is no longer in the list. Choose another game.");
    call.answer["game_link"] = DictionaryRef{{"url", game.Get("url")}};
}

/// Gives the player a promo code. A player who already has a code keeps it.
void IssueCode(Call&, const Player& player) {
    if (player.Saved().Get(campaignKey).IsNull())
        throw Refusal("There are no promo codes right now.");
    const DictionaryRef campaign = player.Rows(campaignKey);
    if (campaign.Get("token").IsNull())
        campaign["token"] = Format("SNAIL-{0}", 4700 + player.Id());
}

/// Removes the player's promo code if no other games are advertised. Older saves have a code for a game that has been
/// removed.
void DropCode(const Player& player) {
    if (Games().AsDictionary().IsEmpty())
        player.Saved().Remove(campaignKey);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = campaignKey});
    game.OnStart(DropCode);
    game.AddCall("game/cross_promo/get_last_cross_promo_id/", GetLastId);
    game.AddCall("game/cross_promo/get_cross_promos/", GetGames);
    game.AddCall("game/cross_promo/on_click/", GetLink);
    game.AddCall("game/cross_promo/get_token_for_active_campaign", IssueCode);
});

} // namespace
} // namespace LocalServer
