#include "localserver/events/leaderboards.h"

#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"
#include "runtime/sort.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr size_t boardLength = 10;

using Score = std::function<int64_t(const Player&)>;

/// Equal scores share a rank, and who has none has no line.
std::vector<ValueDictionary> Rank(std::vector<ValueDictionary> lines) {
    const auto scoreOf = [](const ValueDictionary& line) { return line.At("score").As<int64_t>(); };
    std::erase_if(lines, [&](const ValueDictionary& line) { return scoreOf(line) <= 0; });
    SortBy(lines, [&](const ValueDictionary& line) { return -scoreOf(line); });
    for (size_t i = 0; i < lines.size(); ++i)
        lines[i]["rank"] = i > 0 && scoreOf(lines[i]) == scoreOf(lines[i - 1]) ? lines[i - 1].At("rank") : Value(i + 1);
    return lines;
}

std::vector<ValueDictionary> RankPlayers(State& state, const Score& score) {
    std::vector<ValueDictionary> lines;
    for (const Player& player : Player::All(state)) {
        if (HasLeft(player))
            continue;
        const ValueDictionary line = player.Rows("user").Clone();
        line["group_name"] = CrewIdOf(player) ? player["group_info"].Get("group_name") : Value();
        line["score"] = score(player);
        lines.push_back(line);
    }
    return Rank(std::move(lines));
}

std::vector<ValueDictionary> RankCrews(State& state) {
    std::vector<ValueDictionary> lines;
    for (const std::string& id : state.Ids("crews")) {
        const ValueDictionary card = CrewCard(state, std::stoi(id));
        int64_t score = 0;
        for (const Player& member : MembersOf(state, std::stoi(id)))
            score += StatusOf(member);
        lines.push_back({{"group_id", card.At("id")},
                         {"group_name", card.At("name")},
                         {"group_tag", card.At("tag")},
                         {"group_avatar_id", card.At("group_avatar_id")},
                         {"score", score}});
    }
    return Rank(std::move(lines));
}

Value LineWith(const std::vector<ValueDictionary>& lines, const char* key, const Value& id) {
    const auto found = std::ranges::find(lines, id, [key](const ValueDictionary& line) { return line.At(key); });
    return found == lines.end() ? Value() : Value(*found);
}

/// The best of them, and the line of the one who asks.
void Answer(Call& call, const std::string& board, const std::vector<ValueDictionary>& lines, const Value& own) {
    const ValueList leaders = ListAt(call.answer, board + "_leaderboard_leaders");
    for (size_t i = 0; i < std::min(lines.size(), boardLength); ++i)
        leaders.Add(lines[i]);
    call.answer[board + "_leaderboard_user_info"] = own;
}

void AnswerWithPlayers(Call& call, const Player& player, const Score& score) {
    const std::vector<ValueDictionary> lines = RankPlayers(call.state, score);
    Answer(call, "user_status", lines, LineWith(lines, "user_id", player.Id()));
}

void GetStatus(Call& call, const Player& player) {
    AnswerWithPlayers(call, player, StatusOf);
}

void GetItem(Call& call, const Player& player) {
    const int item = call.Int("counter_unit_id");
    World::Row("items", item);
    AnswerWithPlayers(call, player, [item](const Player& rival) {
        return rival.Row("user_items", item).Get("count").AsOr<int64_t>();
    });
}

void GetCrews(Call& call, const Player& player) {
    const std::vector<ValueDictionary> lines = RankCrews(call.state);
    const auto crewId = CrewIdOf(player);
    Answer(call, "group_status", lines, crewId ? LineWith(lines, "group_id", *crewId) : Value());
}

const Feature feature([](Game& game) {
    game.AddPrerequisite("city_rank",
                         [](const Player& player, const std::string&) { return StandingOf(player).Get("rank"); });
    game.AddCall("game/leaderboard/get_user_status_leaderboard/", GetStatus);
    game.AddCall("game/leaderboard/get_user_counter_unit_leaderboard/", GetItem);
    game.AddCall("game/leaderboard/get_group_status_leaderboard/", GetCrews);
});

} // namespace

ValueDictionary StandingOf(const Player& player) {
    return LineWith(RankPlayers(player.state, StatusOf), "user_id", player.Id()).AsOr<ValueDictionary>();
}

ValueDictionary CrewStandings(State& state) {
    ValueDictionary standings;
    for (const ValueDictionary& line : RankCrews(state))
        standings[line.At("group_id").ToString()] = line;
    return standings;
}

} // namespace LocalServer
