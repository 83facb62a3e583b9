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

// The neighbours answer players who want to be friends, join a crew, or invite them to a crew. They also approach
// players, for example with a present.

namespace LocalServer {
namespace {

constexpr int secondsToDecide = 6;

/// Makes a neighbour approach the player. `overture`, a row of `data/server/overtures.json`, says who makes which call.
void ApproachPlayer(const Value& overture, const Player& player) {
    const Player neighbour(player.state, overture.Get("neighbour").As<int>());
    const auto parameters = overture.Get("parameters").AsOrDefault<DictionaryRef>();
    // The neighbour is about to bring the player a present. Gives the neighbour the items for it first, so that they
    // never run out.
    if (parameters.Contains("reward_type"))
        Grant(neighbour, Reward::Read(parameters));
    const std::string playerParameter = overture.Get("player").AsText();
    ScheduleDeed(neighbour, /*seconds=*/0, overture.Get("path").AsText(),
                 With(parameters, {{playerParameter, player.Id()}}));
}

/// Makes neighbours approach a player who has just heard the conversation about a novelty, for example to bring a
/// present. The rows of `data/server/overtures.json` say who does what after which novelty.
void ApproachAfterNovelty(Call& call, const Player& player) {
    for (const Value& overture : World::Setting("overtures").AsList()) {
        if (overture.Get("novelty") == Value(call.Int("conversation_id")) &&
            AreMet(player, overture.Get("prerequisites")))
            ApproachPlayer(overture, player);
    }
}

/// Makes some neighbours approach this player if they should have done so earlier. In older saves, they could not
/// always pay for the present or the ally.
void MakeUpForMissedApproaches(const Player& player) {
    if (IsNeighbour(player) || HasDeletedAccount(player))
        return;
    for (const Value& overture : World::Setting("overtures").AsList()) {
        // An approach leaves this member in the player's save, for example "ally_deals". If `traceKey` is null, the
        // approach is never made up for.
        const Value& traceKey = overture.Get("leaves");
        const bool wasMissed = !traceKey.IsNull() && player.Saved().Get(traceKey.AsText()).IsNull();
        if (wasMissed && IsIntroduced(player, overture.Get("novelty").As<int>()))
            ApproachPlayer(overture, player);
    }
}

void ScheduleDeedOfLeader(State& state, int crewId, const std::string& path, const DictionaryRef& parameters) {
    const Player leader(state, CrewCard(state, crewId).At("owner_id").As<int>());
    if (IsNeighbour(leader))
        ScheduleDeed(leader, secondsToDecide, path, parameters);
}

/// Makes the crew's leader greet a player who has just joined, if the leader is a neighbour. Does nothing for a player
/// who has only applied so far. `player` is the newcomer, or the member who has admitted them.
void WelcomeToCrew(Call& call, const Player& player) {
    if (const auto crewId = CrewIdOf(player))
        ScheduleDeedOfLeader(call.state, *crewId, "game/message/v2/send_group_chat/",
                             {{"group_id", *crewId}, {"message", NextRemark(call.state, "newcomer")}});
}

void AcceptFriendRequest(Call& call, const Player& player) {
    const Player other(call.state, call.Int("other_user_id"));
    if (IsNeighbour(other))
        ScheduleDeed(other, secondsToDecide, "game/relationship/add_relationship/", {{"other_user_id", player.Id()}});
}

void AdmitApplicant(Call& call, const Player& player) {
    const int crewId = call.Int("group_id");
    const bool isStillApplicant = CrewIdOf(player) != crewId;
    if (isStillApplicant)
        ScheduleDeedOfLeader(call.state, crewId, "game/group/accept_join/",
                             {{"group_id", crewId}, {"member_id", player.Id()}});
}

/// Makes an invited neighbour accept the invitation. A neighbour who already has a crew, or has not unlocked crews yet,
/// rejects it and writes a message to the player.
void AnswerInvitation(Call& call, const Player& player) {
    const Player invited(call.state, call.Int("to_user_id"));
    // There is no invitation if the neighbour had applied to the crew, and is a member now.
    const auto invitation = FindInvitation(call.state, *CrewIdOf(player), invited.Id());
    if (!IsNeighbour(invited) || !invitation)
        return;
    const DictionaryRef parameters{{"invite_id", invitation->At("invite_id")},
                                   {"group_id", invitation->At("group_id")}};
    if (!CrewIdOf(invited) && IsUnfolded(invited, "GROUP"))
        return ScheduleDeed(invited, secondsToDecide, "game/group/accept_invite/", parameters);
    ScheduleDeed(invited, secondsToDecide, "game/group/reject_invite/", parameters);
    ScheduleDeed(invited, secondsToDecide, "game/private_message/send_private_message/",
                 {{"to_user_id", player.Id()}, {"message", NextRemark(call.state, "invitation")}});
}

/// Makes a neighbour without a crew apply to the crew that the player has just created.
void ApplyToNewCrew(Call&, const Player& player) {
    for (const Player& neighbour : AllNeighbours(player.state)) {
        // A player who has applied to another crew has a "group_info", too, although `CrewIdOf` returns null for them.
        const bool mayApply = neighbour.Saved().Get("group_info").IsNull();
        if (mayApply)
            return ScheduleDeed(neighbour, secondsToDecide, "game/group/request_join/",
                                {{"group_id", CrewIdOf(player)}});
    }
}

const Feature feature([](Game& game) {
    game.OnStart(MakeUpForMissedApproaches);
    game.AddReaction("game/conversation/complete_conversation/", ApproachAfterNovelty);
    game.AddReaction("game/relationship/add_relationship/", AcceptFriendRequest);
    game.AddReaction("game/group/request_join/", AdmitApplicant);
    game.AddReaction("game/group/send_invite/", AnswerInvitation);
    for (const char* path : {"game/group/request_join/", "game/group/accept_invite/"})
        game.AddReaction(path, WelcomeToCrew);
    game.AddConsequence("game/group/accept_join/", WelcomeToCrew); // Reactions don't follow a neighbour's call.
    game.AddReaction("game/group/create_group/", ApplyToNewCrew);
});

} // namespace
} // namespace LocalServer
