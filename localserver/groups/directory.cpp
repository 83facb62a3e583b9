#include "localserver/core/feature.h"
#include "localserver/events/leaderboards.h"
#include "localserver/groups/crews.h"
#include "runtime/text.h"

// The calls with which any player can list crews or look at a crew. The lists contain only crews that live in the same
// world as the player.

namespace LocalServer {
namespace {

constexpr int maxCrews = 20;

void AnswerWithCrews(Call& call, const Player& player, const std::function<bool(const DictionaryRef& card)>& matches) {
    const ListRef cards = ListAt(call.answer, "groups");
    // Loads the crews only for a moment, to save memory.
    call.state.UnloadDocumentsAfter([&] {
        for (const std::string& id : call.state.Ids("crews")) {
            const DictionaryRef card = CrewCard(call.state, std::stoi(id));
            if (cards.Count() < maxCrews && matches(card) && IsCrewInWorldOf(player, card))
                cards.Add(card);
        }
        call.answer["group_power_leaderboard_map"] = CrewStandings(call.state);
    });
}

void GetRecommendedCrews(Call& call, const Player& player) {
    AnswerWithCrews(call, player, [language = Value(call.Text("language"))](const DictionaryRef& card) {
        return card.At("language") == language && card.At("allow_join") == Value(true);
    });
}

void SearchCrews(Call& call, const Player& player) {
    const std::string wanted = ToLower(Trim(call.Text("name")));
    AnswerWithCrews(call, player, [&](const DictionaryRef& card) {
        return !wanted.empty() &&
               (Contains(ToLower(card.At("name").AsText()), wanted) || ToLower(card.At("tag").AsText()) == wanted);
    });
}

void GetCrew(Call& call, const Player& player) {
    const DictionaryRef card = CrewCard(call.state, call.Int("group_id"));
    call.answer = card.Clone();
    // Only players from the crew's own world can join.
    call.answer["allow_join"] = card.At("allow_join") == Value(true) && IsCrewInWorldOf(player, card);
}

void GetMembers(Call& call) {
    const int crewId = call.Int("group_id");
    CrewCard(call.state, crewId); // Refuses the call if the crew doesn't exist.
    const ListRef records = ListAt(call.answer, "group_members");
    for (const Player& member : MembersOf(call.state, crewId))
        records.Add(MemberRecord(member));
}

const Feature feature([](Game& game) {
    game.AddCall("game/group/get_recommended_groups/", GetRecommendedCrews);
    game.AddCall("game/group/search_groups/", SearchCrews);
    game.AddCall("game/group/get_group/", GetCrew);
    game.AddCall("game/group/get_members/", GetMembers);
});

} // namespace
} // namespace LocalServer
