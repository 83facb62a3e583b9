#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/core/world.h"
#include "localserver/groups/crews.h"
#include "localserver/groups/invitations.h"
#include "localserver/players/profiles.h"

#include <algorithm>

// The calls by which players join or leave a crew, or get another role in it.

namespace LocalServer {
namespace {

/// Lets the player join a crew, or apply to it. In both cases, the player leaves their previous crew at once.
void RequestJoin(Call& call, const Player& player) {
    const int crewId = call.Int("group_id");
    // Changes nothing if the player is already a member. The client may have lost the answer and repeat the call.
    if (CrewIdOf(player) != crewId) {
        RequireUnfolded(player, "GROUP");
        RequireMayJoin(player, crewId);
        const DictionaryRef card = CrewCard(call.state, crewId);
        if (card.At("allow_join") != Value(true))
            throw Refusal("This Crew isn't taking new members right now.");
        const bool isWelcome =
            card.At("auto_accept_join") == Value(true) || FindInvitation(call.state, crewId, player.Id());
        JoinCrewAs(player, crewId, isWelcome ? CrewRole::Member : CrewRole::Applicant);
    }
    call.answer["group_info"] = player["group_info"];
}

/// Leaves the crew, or withdraws the application to it.
void Leave(Call& call, const Player& player) {
    if (player["group_info"].Get("group_id") == Value(call.Int("group_id")))
        LeaveCrew(player);
}

void GetJoinRequests(Call& call, const Player& player) {
    const ListRef users = ListAt(call.answer, "users");
    for (const Player& applicant : ApplicantsOf(call.state, RequireOwnCrew(call, player, CrewPower::Admit)))
        users.Add(ProfileOf(applicant));
}

void AcceptJoin(Call& call, const Player& player) {
    const int crewId = RequireOwnCrew(call, player, CrewPower::Admit);
    const Player applicant = RequireMember(call, "member_id", crewId, /*isApplicant=*/true);
    RequireMayJoin(applicant, crewId);
    Admit(applicant, crewId);
    call.answer = MemberRecord(applicant);
}

void RejectJoin(Call& call, const Player& player) {
    const int crewId = RequireOwnCrew(call, player, CrewPower::Admit);
    const Player applicant = RequireMember(call, "member_id", crewId, /*isApplicant=*/true);
    LeaveCrew(applicant);
    AlertAboutCrew(applicant, "The Crew {0} has declined your request to join.", crewId);
}

Player RequireLowerMember(const Call& call, const Player& player, CrewPower power) {
    const Player member = RequireMember(call, "member_id", RequireOwnCrew(call, player, power));
    if (RoleOf(member) <= RoleOf(player))
        throw Refusal("You can only do this with members whose rank is lower than yours.");
    return member;
}

void Kick(Call& call, const Player& player) {
    const Player member = RequireLowerMember(call, player, CrewPower::Kick);
    LeaveCrew(member, Departure::Kicked);
    AlertAboutCrew(member, "You've been removed from the Crew {0}.", call.Int("group_id"));
}

void RequireFreePlaceInRole(State& state, int crewId, CrewRole role) {
    const Value& row = World::RequireRow("group_roles", static_cast<int>(role));
    const auto limit = std::min(row.Get("default_cap").AsOr(INT64_MAX), row.Get("max_cap").AsOr(INT64_MAX));
    if (std::ranges::count(MembersOf(state, crewId), role, RoleOf) >= limit)
        throw Refusal("Your Crew can't have more members with this rank. Give one of them a different rank first.");
}

void ChangeRole(Call& call, const Player& player) {
    const Player member = RequireLowerMember(call, player, CrewPower::ChangeRole);
    const auto role = static_cast<CrewRole>(call.Int("role"));
    const bool isLowerThanOwn = role > RoleOf(player); // A higher role has a lower number.
    const bool canBeGiven = role == CrewRole::Organiser || role == CrewRole::Member;
    if (!isLowerThanOwn || !canBeGiven)
        throw Refusal("You can't give this rank to a member. Choose a rank that's lower than yours.");
    if (role != RoleOf(member)) {
        RequireFreePlaceInRole(call.state, *CrewIdOf(player), role);
        SetRole(member, role);
    }
    call.answer = MemberRecord(member);
}

/// Makes another member the leader. The previous leader gets the role of this member, so that no role has too many
/// members.
void ChangeLeader(Call& call, const Player& player) {
    const Player successor = RequireMember(call, "new_owner_id", RequireOwnCrew(call, player));
    if (RoleOf(player) != CrewRole::Leader || successor.Id() == player.Id())
        throw Refusal(
            "Only the leader of the Crew can choose a new leader. The new leader must be another member of the Crew.");
    const CrewRole roleOfSuccessor = RoleOf(successor);
    SetRole(successor, CrewRole::Leader);
    SetRole(player, roleOfSuccessor);
}

/// Returns the player's role in their crew, or -1 without a crew. Ignores the id in the prerequisite, as the client
/// does.
Value RoleNumberOf(const Player& player, const std::string& /*id*/) {
    return CrewIdOf(player) ? static_cast<int>(RoleOf(player)) : -1;
}

const Feature feature([](Game& game) {
    game.AddPrerequisite("clan_ranks", RoleNumberOf);
    game.AddCall("game/group/request_join/", RequestJoin);
    game.AddCall("game/group/leave_group/", Leave);
    game.AddCall("game/group/get_join_requests/", GetJoinRequests);
    game.AddCall("game/group/accept_join/", AcceptJoin);
    game.AddCall("game/group/reject_join/", RejectJoin);
    game.AddCall("game/group/drop_member/", Kick);
    game.AddCall("game/group/set_member_role/", ChangeRole);
    game.AddCall("game/group/change_group_owner/", ChangeLeader);
});

} // namespace
} // namespace LocalServer
