#include "localserver/groups/crews.h"

#include "localserver/core/feature.h"

namespace LocalServer {
namespace {

constexpr const char* crewsKind = "crews";

std::vector<Audience> Members(State& state, const std::string& crewId) {
    std::vector<Audience> members;
    for (const Player& member : MembersOf(state, std::stoi(crewId)))
        members.push_back({.userId = member.Id()});
    return members;
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "group_info"});
    game.AddMember(crewsKind, {.key = "group"});
    game.AddAudience(crewsKind, Members);
});

bool IsApplicant(const Player& player) {
    return player["group_info"].Get("role") == Value(CrewRole::Applicant);
}

} // namespace

std::optional<int> CrewIdOf(const Player& player) {
    return IsApplicant(player) ? std::nullopt : player["group_info"].Get("group_id").TryAs<int>();
}

std::vector<Player> MembersOf(State& state, int crewId) {
    std::vector<Player> members = Player::Where(state, "group_info.group_id", crewId);
    std::erase_if(members, IsApplicant);
    return members;
}

std::vector<Player> CrewmatesOf(const Player& player) {
    const std::optional<int> crewId = CrewIdOf(player);
    if (!crewId)
        return {};
    std::vector<Player> members = MembersOf(player.state, *crewId);
    std::erase_if(members, [&](const Player& member) { return member.Id() == player.Id(); });
    return members;
}

void EnterCrew(const Player& player, int crewId, CrewRole role) {
    const ValueDictionary card = player.state.Document(crewsKind, crewId).At("group").AsDictionary();
    player["group_info"] = ValueDictionary{{"group_id", crewId},
                                           {"group_name", card.At("name")},
                                           {"group_tag", card.At("tag")},
                                           {"group_avatar_id", card.At("group_avatar_id")},
                                           {"role", role}};
    card["member_count"] = static_cast<int>(MembersOf(player.state, crewId).size());
}

} // namespace LocalServer
