#include "localserver/cast/deeds.h"
#include "localserver/cast/small_talk.h"
#include "localserver/common/prerequisites.h"
#include "localserver/common/rewards.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/groups/invitations.h"
#include "localserver/players/profiles.h"
#include "localserver/story/novelties.h"

// How the neighbours keep a player company: what they do about the player's calls, and what they begin.

namespace LocalServer {
namespace {

constexpr int secondsToDecide = 6;

void MakeOverture(const Value& overture, const Player& player) {
    const Player neighbour(player.state, overture.Get("neighbour").As<int>());
    const auto parameters = overture.Get("parameters").AsOr<ValueDictionary>();
    // A present is bought for the occasion, so there is one for everybody.
    if (parameters.Contains("reward_type"))
        Grant(neighbour, Reward::Read(parameters));
    ScheduleDeed(neighbour, 0, overture.Get("path").AsText(),
                 With(parameters, {{overture.Get("player").AsText(), player.Id()}}));
}

/// A row of `data/server/overtures.json` is what a neighbour does once a player has heard of that novelty.
void MakeOvertures(Call& call, const Player& player) {
    for (const Value& overture : World::Setting("overtures").AsList()) {
        if (overture.Get("novelty") == Value(call.Int("conversation_id")) &&
            AreMet(player, overture.Get("prerequisites")))
            MakeOverture(overture, player);
    }
}

/// Neighbours once had enough for the first player only. Who was told of it in vain has none of what it "leaves".
void MakeMissedOvertures(const Player& player) {
    if (IsNeighbour(player) || HasLeft(player))
        return;
    for (const Value& overture : World::Setting("overtures").AsList()) {
        const Value& trace = overture.Get("leaves");
        if (!trace.IsNull() && player.Saved().Get(trace.AsText()).IsNull() &&
            IsIntroduced(player, overture.Get("novelty").As<int>()))
            MakeOverture(overture, player);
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

/// Whoever has a crew stays there, and says so.
void AnswerInvitation(Call& call, const Player& player) {
    const Player invited(call.state, call.Int("to_user_id"));
    if (!IsNeighbour(invited))
        return;
    const ValueDictionary invitation = FindInvitation(call.state, *CrewIdOf(player), invited.Id())->Clone();
    if (!CrewIdOf(invited) && IsUnfolded(invited, "GROUP"))
        return ScheduleDeed(invited, secondsToDecide, "game/group/accept_invite/", invitation);
    ScheduleDeed(invited, secondsToDecide, "game/group/reject_invite/", invitation);
    ScheduleDeed(invited, secondsToDecide, "game/private_message/send_private_message/",
                 {{"to_user_id", player.Id()}, {"message", NextRemark(call.state, "invitation")}});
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
    game.OnStart(MakeMissedOvertures);
    game.AddReaction("game/conversation/complete_conversation/", MakeOvertures);
    game.AddReaction("game/relationship/add_relationship/", AcceptFriendship);
    game.AddReaction("game/group/request_join/", AdmitApplicant);
    game.AddReaction("game/group/send_invite/", AnswerInvitation);
    for (const char* path : {"game/group/request_join/", "game/group/accept_invite/"})
        game.AddReaction(path, WelcomeToCrew);
    game.AddReaction("game/group/create_group/", ApplyToNewCrew);
});

} // namespace
} // namespace LocalServer
