/*
 * Builds the records of players that others see, and answers the calls that ask for them.
 * `ProfileOf` makes the basic record, which previews and full profiles extend in different ways.
 * The calls that take a list of ids do all their work inside `UnloadDocumentsAfter`, because they
 * can touch many players. The login handler saves the time that `LastSeen` later returns for
 * players who are offline.
 */
#include "localserver/players/profiles.h"

#include "localserver/cast/deeds.h"
#include "localserver/common/attributes.h"
#include "localserver/core/feature.h"
#include "localserver/events/leaderboards.h"
#include "localserver/groups/crews.h"
#include "localserver/players/names.h"
#include "localserver/realm/city.h"
#include "localserver/realm/fighters.h"
#include "runtime/format.h"

namespace LocalServer {
namespace {

constexpr int townhallLandId = 1;

/// Returns the record of the player's crew membership. Null for a player without a crew, and for an applicant.
Value MembershipOf(const Player& player) {
    // The crew id decides, and not whether a "group_info" is saved.
    return CrewIdOf(player) ? player.Saved().Get("group_info") : Value();
}

void GetOtherUser(Call& call) {
    const Player other(call.state, call.Int("other_user_id"));
    if (HasDeletedAccount(other))
        throw Refusal("This player has deleted their account.");
    call.answer["other_user"] = FullProfileOf(other);
}

/// Returns the players whom the call's "other_user_ids" names. Leaves out ids that no player has.
std::vector<Player> PlayersInCall(const Call& call) {
    std::vector<Player> players;
    for (const int64_t id : call.Longs("other_user_ids", /*maxCount=*/Call::mostPlayers)) {
        // A `Player` can be built from any number, so the id is looked up first. Without this, an
        // unknown id would reach the code that builds profiles.
        if (call.state.Find("players", id))
            players.emplace_back(call.state, static_cast<int>(id));
    }
    return players;
}

void AnswerWithProfiles(Call& call, const std::vector<Player>& players) {
    const DictionaryRef profiles = DictionaryAt(call.answer, "other_users");
    // The key is the id as text, so a player who is named twice in the call still has one member
    // in the answer.
    for (const Player& player : players)
        profiles.Set(ToText(player.Id()), FullProfileOf(player));
}

void GetPreviews(Call& call) {
    const DictionaryRef previews = DictionaryAt(call.answer, "user_previews");
    for (const Player& player : PlayersInCall(call)) {
        const DictionaryRef preview = ProfileOf(player);
        // A preview holds the membership inside the profile itself, while a full profile holds it
        // next to "user".
        preview["group_info"] = MembershipOf(player);
        previews.Set(ToText(player.Id()), preview);
    }
}

const Feature feature([](Game& game) {
    game.OnLogin([](Call& call) { call.Caller()["last_logged_in"] = call.state.Now(); });
    game.AddCall("game/user/get_other_user_packet/", GetOtherUser);
    game.AddCall("game/user/get_other_users_packet/", [](Call& call) {
        // `PlayersInCall` must run inside the lambda too, since it already looks up each player's
        // document.
        call.state.UnloadDocumentsAfter([&] { AnswerWithProfiles(call, PlayersInCall(call)); });
    });
    game.AddCall("game/user/get_user_previews/",
                 [](Call& call) { call.state.UnloadDocumentsAfter([&] { GetPreviews(call); }); });
    game.AddCall("game/user/search_by_name/", [](Call& call, const Player& player) {
        AnswerWithProfiles(call, FindByName(player, call.Text("username")));
    });
});

} // namespace

DictionaryRef ProfileOf(const Player& player) {
    // Works on a copy, so that the members added below don't end up in the player's own "user"
    // record.
    const DictionaryRef profile = player.User().Clone();
    const Value membership = MembershipOf(player);
    profile["group_tag"] = membership.Get("group_tag");
    profile["group_id"] = membership.Get("group_id");
    profile["power"] = PowerOf(player);
    profile["home_world_id"] = WorldIdOf(player);
    profile["townhall_level"] = player.Row("user_lands", townhallLandId).Get("building_level");
    return profile;
}

DictionaryRef FullProfileOf(const Player& player) {
    return {{"user", ProfileOf(player)},
            {"group_info", MembershipOf(player)},
            {"user_leaderboard_info", StandingOf(player)}};
}

Value RowsWithUsers(State& state, const Value& rowsByUserId) {
    const DictionaryRef rowsWithUsers;
    // Loads the players only for a moment, to save memory.
    state.UnloadDocumentsAfter([&] {
        for (const auto& [id, row] : rowsByUserId.AsOrDefault<DictionaryRef>()) {
            // The keys are user ids as text. `std::stoi` throws if a key doesn't start with a
            // number.
            const Player player(state, std::stoi(id));
            // A null tells clients to remove the row.
            const bool isRemoved = row.IsNull() || HasDeletedAccount(player);
            // The id stays in the result even when its row is null. For example, rows for 7 and 8,
            // where 8 has deleted their account, give a filled row for 7 and a null for 8.
            rowsWithUsers[id] = isRemoved ? Value() : With(row.AsDictionary(), player.User());
        }
    });
    return rowsWithUsers;
}

int64_t StatusOf(const Player& player) {
    constexpr int statusResource = 4;
    // A player without an amount of this resource starts from 0. An amount of 500 and additions of
    // 120 give a status of 620.
    return player.Row("resources", statusResource).Get("amount").AsOrDefault<int64_t>() +
           AttributeGroupValue(player, "status");
}

bool HasDeletedAccount(const Player& player) {
    // Only the presence of a value counts: even a saved `false` would mark the account as deleted.
    return !player.Saved().Get("is_deleted").IsNull();
}

bool IsOnline(const Player& player) {
    return IsNeighbour(player) || player.state.IsConnected(player.Id());
}

Value LastSeen(const Player& player) {
    // The saved time is that of the login, so for somebody who is still playing it would be too
    // old.
    return IsOnline(player) ? Value(player.Now()) : player.Saved().Get("last_logged_in");
}

} // namespace LocalServer
