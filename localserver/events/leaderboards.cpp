/*
 * Ranks players and crews by scores read from the cards in the state. The feature at the end puts
 * each player's crew, status and item counts on their card. A leaderboard call turns the cards
 * into a map from id to score, `Rank` drops, sorts and numbers the entries, and a row function
 * turns a place into a line of the answer. `StandingOf` takes a shorter way for one player: it
 * counts who is ahead instead of building the ranking.
 */
#include "localserver/events/leaderboards.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "runtime/format.h"
#include "runtime/sort.h"

namespace LocalServer {
namespace {

constexpr int maxLeaders = 10;

constexpr const char* crewKey = "crew_id";
constexpr const char* statusKey = "status";
constexpr const char* itemsKey = "items";

/// Ranks all players. `scoreOf` returns the score from a player's card.
template <class Score>
std::vector<Place> RankPlayers(State& state, Score scoreOf) {
    std::map<int, int64_t> scores;
    // A card without a usable score counts as 0, so `Rank` leaves that player out.
    for (const auto& [id, card] : state.Cards())
        scores[id] = scoreOf(card).template AsOrDefault<int64_t>();
    return Rank(scores);
}

/// Ranks all crews. The score of a crew is the sum of its members' status.
std::vector<Place> RankCrews(State& state) {
    std::map<int, int64_t> scores;
    for (const auto& [id, card] : state.Cards()) {
        // Players without a crew add to no sum.
        if (const auto crewId = card.Get(crewKey).TryAs<int>())
            scores[*crewId] += card.Get(statusKey).As<int64_t>();
    }
    return Rank(scores);
}

DictionaryRef RowOfPlayer(State& state, const Place& place) {
    const Player player(state, place.id);
    // Players without a crew get an empty group name, and their `group_info` is not read.
    return With(player.User(), {{"group_name", CrewIdOf(player) ? player["group_info"].Get("group_name") : Value()},
                                {"score", place.score},
                                {"rank", place.rank}});
}

DictionaryRef RowOfCrew(State& state, const Place& place) {
    const DictionaryRef card = CrewCard(state, place.id);
    return {{"group_id", place.id},        {"group_name", card.At("name")},
            {"group_tag", card.At("tag")}, {"group_avatar_id", card.At("group_avatar_id")},
            {"score", place.score},        {"rank", place.rank}};
}

/// Answers with the first places of a leaderboard, and with the place of the player or crew whose id is `ownId`. The
/// keys in the answer begin with `board`.
void AnswerWithLeaderboard(Call& call, const std::string& board, const std::vector<Place>& places,
                           std::optional<int> ownId, DictionaryRef (*makeRow)(State&, const Place&)) {
    const ListRef leaders = ListAt(call.answer, board + "_leaderboard_leaders");
    Value& ownRow = call.answer[board + "_leaderboard_user_info"];
    // The loop goes on after the tenth leader because the own place may come later, for example at
    // rank 37. If `ownId` is empty, as for a player without a crew, it equals no id and the own
    // row stays unset.
    for (const Place& place : places) {
        if (leaders.Count() < maxLeaders)
            leaders.Add(makeRow(call.state, place));
        if (place.id == ownId)
            ownRow = makeRow(call.state, place);
    }
}

void GetStatusLeaderboard(Call& call, const Player& player) {
    const auto status = [](const DictionaryRef& card) { return card.Get(statusKey); };
    AnswerWithLeaderboard(call, "user_status", RankPlayers(call.state, status), player.Id(), RowOfPlayer);
}

void GetItemLeaderboard(Call& call, const Player& player) {
    const int item = call.Int("counter_unit_id");
    World::RequireRow("items", item);
    // `ItemCountsOf` stores the counts under the items' ids, so the id is turned into a text key
    // here. A player who never had the item has no count and gets no place.
    const auto count = [key = ToText(item)](const DictionaryRef& card) { return card.Get(itemsKey).Get(key); };
    AnswerWithLeaderboard(call, "user_status", RankPlayers(call.state, count), player.Id(), RowOfPlayer);
}

void GetCrewLeaderboard(Call& call, const Player& player) {
    AnswerWithLeaderboard(call, "group_status", RankCrews(call.state), CrewIdOf(player), RowOfCrew);
}

Value ItemCountsOf(const Player& player) {
    const DictionaryRef counts;
    for (const auto& [id, item] : player.Rows("user_items"))
        counts[id] = item.Get("count");
    return counts;
}

const Feature feature([](Game& game) {
    // The score functions read the cards back by these same keys, so what is stored under a key
    // and how it is read must change together.
    game.AddToCard(crewKey, CrewIdOf);
    game.AddToCard(statusKey, StatusOf);
    game.AddToCard(itemsKey, ItemCountsOf);
    game.AddPrerequisite("city_rank",
                         [](const Player& player, const std::string&) { return StandingOf(player).Get("rank"); });
    game.AddCall("game/leaderboard/get_user_status_leaderboard/", GetStatusLeaderboard);
    game.AddCall("game/leaderboard/get_user_counter_unit_leaderboard/", GetItemLeaderboard);
    game.AddCall("game/leaderboard/get_group_status_leaderboard/", GetCrewLeaderboard);
});

} // namespace

std::vector<Place> Rank(const std::map<int, int64_t>& scores) {
    std::vector<Place> places;
    for (const auto& [id, score] : scores) {
        if (score > 0)
            places.push_back({id, score});
    }
    // The negated score sorts the highest first. Only positive scores are left here, so the
    // negation cannot overflow.
    SortBy(places, [](const Place& place) { return -place.score; });
    for (size_t i = 0; i < places.size(); ++i) {
        // Scores of 50, 50 and 30 get the ranks 1, 1 and 3: a tie takes over the rank before it,
        // and the next lower score counts everyone ahead.
        const bool isTie = i > 0 && places[i].score == places[i - 1].score;
        places[i].rank = isTie ? places[i - 1].rank : static_cast<int>(i + 1);
    }
    return places;
}

DictionaryRef StandingOf(const Player& player) {
    const int64_t status = StatusOf(player);
    if (status <= 0 || HasDeletedAccount(player))
        return {};
    int playersAhead = 0;
    // Only strictly higher statuses count, which gives ties the same rank as in `Rank`: with 90,
    // 70 and 70, both players at 70 are second. The player's own card is skipped, since it is
    // compared with a status computed afresh.
    for (const auto& [id, card] : player.state.Cards())
        playersAhead += id != player.Id() && card.Get(statusKey).AsOrDefault<int64_t>() > status;
    return RowOfPlayer(player.state, {player.Id(), status, playersAhead + 1});
}

DictionaryRef CrewStandings(State& state) {
    const DictionaryRef standings;
    for (const Place& place : RankCrews(state))
        standings[ToText(place.id)] = RowOfCrew(state, place);
    return standings;
}

} // namespace LocalServer
