#include "localserver/cast/deeds.h"
#include "localserver/cast/small_talk.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"

// How the neighbours keep a player company: what they do about the player's calls, and what they begin.

namespace LocalServer {
namespace {

constexpr int secondsToDecide = 6;

/// A row of `data/server/overtures.json` is what a neighbour does once a player has heard of that novelty.
void MakeOvertures(Call& call, const Player& player) {
    for (const Value& overture : World::Setting("overtures").AsList()) {
        if (overture.Get("novelty") != Value(call.Int("conversation_id")) ||
            !AreMet(player, overture.Get("prerequisites")))
            continue;
        ScheduleDeed(
            {player.state, overture.Get("neighbour").As<int>()}, 0, overture.Get("path").AsText(),
            With(overture.Get("parameters").AsOr<ValueDictionary>(), {{overture.Get("player").AsText(), player.Id()}}));
    }
}

void HaveLeaderDo(State& state, int crewId, const std::string& path, const ValueDictionary& parameters) {
    const Player leader(state, CrewCard(state, crewId).At("owner_id").As<int>());
    if (IsNeighbour(leader))
        ScheduleDeed(leader, secondsToDecide, path, parameters);
}

/// For whoever has just joined, which takes no word of the leader's in an open crew.
void WelcomeToCrew(Call& call, const Player& player) {
    if (const auto crewId = CrewIdOf(player))
        HaveLeaderDo(call.state, *crewId, "game/message/v2/send_group_chat/",
                     {{"group_id", *crewId}, {"message", NextRemark(call.state, "newcomer")}});
}

void AcceptFriendship(Call& call, const Player& player) {
    const Player other(call.state, call.Int("other_user_id"));
    if (IsNeighbour(other))
        ScheduleDeed(other, secondsToDecide, "game/relationship/add_relationship/", {{"other_user_id", player.Id()}});
}

void AdmitApplicant(Call& call, const Player& player) {
    const int crewId = call.Int("group_id");
    if (CrewIdOf(player) != crewId)
        HaveLeaderDo(call.state, crewId, "game/group/accept_join/", {{"group_id", crewId}, {"member_id", player.Id()}});
}

/// By a neighbour who has no crew.
void ApplyToNewCrew(Call&, const Player& player) {
    for (const Player& neighbour : AllNeighbours(player.state)) {
        if (neighbour.Saved().Get("group_info").IsNull())
            return ScheduleDeed(neighbour, secondsToDecide, "game/group/request_join/",
                                {{"group_id", CrewIdOf(player)}});
    }
}

const Feature feature([](Game& game) {
    game.AddReaction("game/conversation/complete_conversation/", MakeOvertures);
    game.AddReaction("game/relationship/add_relationship/", AcceptFriendship);
    game.AddReaction("game/group/request_join/", AdmitApplicant);
    for (const char* path : {"game/group/request_join/", "game/group/accept_invite/"})
        game.AddReaction(path, WelcomeToCrew);
    game.AddReaction("game/group/create_group/", ApplyToNewCrew);
});

} // namespace
} // namespace LocalServer
