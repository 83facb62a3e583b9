#include "localserver/events/leaderboards.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "runtime/format.h"
#include "runtime/sort.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int boardLength = 10;

constexpr const char* crewKey = "crew_id";
constexpr const char* statusKey = "status";
constexpr const char* itemsKey = "items";

/// Ranks all players. `scoreOf` returns the score from a player's card.
template <class Score>
std::vector<Place> RankPlayers(State& state, Score scoreOf) {
    std::map<int, int64_t> scores;
    for (const auto& [id, card] : state.Cards())
        scores[id] = scoreOf(card).template AsOr<int64_t>();
    return Rank(scores);
}

/// Ranks all crews. The score of a crew is the sum of its members' status.
std::vector<Place> RankCrews(State& state) {
    std::map<int, int64_t> scores;
    for (const auto& [id, card] : state.Cards()) {
        if (const auto crewId = card.Get(crewKey).TryAs<int>())
            scores[*crewId] += card.Get(statusKey).As<int64_t>();
    }
    return Rank(scores);
}

ValueDictionary LineOfPlayer(State& state, const Place& place) {
    const Player player(state, place.id);
    return With(player.Rows("user"),
                {{"group_name", CrewIdOf(player) ? player["group_info"].Get("group_name") : Value()},
                 {"score", place.score},
                 {"rank", place.rank}});
}

ValueDictionary LineOfCrew(State& state, const Place& place) {
    const ValueDictionary card = CrewCard(state, place.id);
    return {{"group_id", place.id},        {"group_name", card.At("name")},
            {"group_tag", card.At("tag")}, {"group_avatar_id", card.At("group_avatar_id")},
            {"score", place.score},        {"rank", place.rank}};
}

/// Answers with the first places of a leaderboard, and with the place of the player or crew whose id is `ownId`. The
/// keys in the answer begin with `board`.
void Answer(Call& call, const std::string& board, const std::vector<Place>& places, std::optional<int> ownId,
            ValueDictionary (*lineOf)(State&, const Place&)) {
    const ValueList leaders = ListAt(call.answer, board + "_leaderboard_leaders");
    Value& own = call.answer[board + "_leaderboard_user_info"];
    for (const Place& place : places) {
        if (leaders.Count() < boardLength)
            leaders.Add(lineOf(call.state, place));
        if (place.id == ownId)
            own = lineOf(call.state, place);
    }
}

void GetStatus(Call& call, const Player& player) {
    const auto status = [](const ValueDictionary& card) { return card.Get(statusKey); };
    Answer(call, "user_status", RankPlayers(call.state, status), player.Id(), LineOfPlayer);
}

void GetItem(Call& call, const Player& player) {
    const int item = call.Int("counter_unit_id");
    World::RequireRow("items", item);
    const auto count = [key = ToText(item)](const ValueDictionary& card) { return card.Get(itemsKey).Get(key); };
    Answer(call, "user_status", RankPlayers(call.state, count), player.Id(), LineOfPlayer);
}

void GetCrews(Call& call, const Player& player) {
    Answer(call, "group_status", RankCrews(call.state), CrewIdOf(player), LineOfCrew);
}

Value ItemsOf(const Player& player) {
    const ValueDictionary counts;
    for (const auto& [id, item] : player.Rows("user_items"))
        counts[id] = item.Get("count");
    return counts;
}

const Feature feature([](Game& game) {
    game.AddToCard(crewKey, CrewIdOf);
    game.AddToCard(statusKey, StatusOf);
    game.AddToCard(itemsKey, ItemsOf);
    game.AddPrerequisite("city_rank",
                         [](const Player& player, const std::string&) { return StandingOf(player).Get("rank"); });
    game.AddCall("game/leaderboard/get_user_status_leaderboard/", GetStatus);
    game.AddCall("game/leaderboard/get_user_counter_unit_leaderboard/", GetItem);
    game.AddCall("game/leaderboard/get_group_status_leaderboard/", GetCrews);
});

} // namespace

std::vector<Place> Rank(const std::map<int, int64_t>& scores) {
    std::vector<Place> places;
    for (const auto& [id, score] : scores) {
        if (score > 0)
            places.push_back({id, score});
    }
    SortBy(places, [](const Place& place) { return -place.score; });
    for (size_t i = 0; i < places.size(); ++i)
        places[i].rank = i > 0 && places[i].score == places[i - 1].score ? places[i - 1].rank : static_cast<int>(i + 1);
    return places;
}

ValueDictionary StandingOf(const Player& player) {
    const int64_t status = StatusOf(player);
    if (status <= 0 || HasLeft(player))
        return {};
    const auto isAhead = [&](const auto& entry) {
        return entry.first != player.Id() && entry.second.Get(statusKey).template AsOr<int64_t>() > status;
    };
    const auto ahead = std::ranges::count_if(player.state.Cards(), isAhead);
    return LineOfPlayer(player.state, {player.Id(), status, static_cast<int>(ahead) + 1});
}

ValueDictionary CrewStandings(State& state) {
    const ValueDictionary standings;
    for (const Place& place : RankCrews(state))
        standings[ToText(place.id)] = LineOfCrew(state, place);
    return standings;
}

} // namespace LocalServer
