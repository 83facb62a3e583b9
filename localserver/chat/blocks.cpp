/*
 * Keeps a list of blocked players for each player and refuses contact between two players if
 * either has blocked the other. A block is a row in the blocking player's own data, under the
 * other's id. The ids of these rows also go on the player's card, and the search for everybody who
 * has blocked a given player reads the cards instead of the rows.
 */
#include "localserver/chat/blocks.h"

#include "localserver/core/feature.h"
#include "localserver/players/profiles.h"
#include "runtime/format.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr const char* blockedKey = "blocked_users";

bool HasBlocked(const Player& player, const Player& other) {
    return !player.Row(blockedKey, other.Id()).IsNull();
}

// Leaves out the null rows that unblocking leaves behind: the rows {"7": {}, "9": null} give the
// list [7].
ListRef IdsBlockedBy(const Player& player) {
    const ListRef ids;
    for (const auto& [id, row] : player.Rows(blockedKey)) {
        const bool wasUnblocked = row.IsNull();
        if (!wasUnblocked)
            ids.Add(std::stoi(id));
    }
    return ids;
}

std::vector<Player> BlockersOf(const Player& player) {
    std::vector<Player> blockers;
    for (const auto& [id, card] : player.state.Cards()) {
        // A card without this list counts as one that blocks nobody.
        if (std::ranges::count(card.Get(blockedKey).AsOrDefault<ListRef>(), Value(player.Id())) > 0)
            blockers.emplace_back(player.state, id);
    }
    return blockers;
}

void SetBlocked(Call& call, const Player& player) {
    const Player other(call.state, call.Int("blocked_user_id"));
    if (other.Id() == player.Id())
        throw Refusal("You can't block yourself.");
    // A blocked player has an empty row. A null tells clients to remove the row.
    Value& row = player.Rows(blockedKey)[ToText(other.Id())];
    row = call.Bool("blocked") ? Value(DictionaryRef()) : Value();
}

const Feature feature([](Game& game) {
    game.AddMember({.key = blockedKey, .forClients = RowsWithUsers});
    game.AddToCard(blockedKey, IdsBlockedBy);
    // Only the rows that others have for the deleted player are removed here.
    game.OnDeletedPlayer([](const Player& player) {
        for (const Player& blocker : BlockersOf(player))
            blocker.RemoveRow(blockedKey, player.Id());
    });
    game.AddCall("game/message/v2/set_blocked_user/", SetBlocked);
    game.AddCall("game/message/v2/get_blocked_users/", [](Call& call, const Player& player) {
        call.answer[blockedKey] = RowsWithUsers(call.state, player.Rows(blockedKey));
    });
});

} // namespace

void RequireMayContact(const Player& player, const Player& other) {
    if (HasDeletedAccount(other))
        throw Refusal("This player has deleted their account.");
    // If both have blocked each other, the player is told about their own block, which they can
    // undo.
    if (HasBlocked(player, other))
        throw Refusal("You've blocked this player. Unblock them first.");
    if (HasBlocked(other, player))
        throw Refusal("This player has blocked you, so you can't contact them.");
}

void ShowToBlockers(const Player& player) {
    // Holds this player's row alone, not the blocker's whole list.
    const DictionaryRef row{{ToText(player.Id()), DictionaryRef()}};
    for (const Player& blocker : BlockersOf(player))
        player.state.Push({.userId = blocker.Id()}, {{blockedKey, RowsWithUsers(player.state, row)}});
}

} // namespace LocalServer
