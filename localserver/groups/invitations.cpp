/*
 * Lets a crew invite players, and lets those players list, accept or reject what they received.
 * Sending stores a document and schedules its expiry. Cancelling, rejecting and expiry all end in
 * the same withdrawal, which removes the document and recounts. The two counts saved with a player
 * are derived from the documents and from the applications that the player may review, so a change
 * to either has to be followed by a recount.
 */
#include "localserver/groups/invitations.h"

#include "localserver/chat/blocks.h"
#include "localserver/common/prerequisites.h"
#include "localserver/core/feature.h"
#include "localserver/groups/crews.h"
#include "localserver/players/profiles.h"

#include <algorithm>

// Each invitation to a crew is a document of the kind "crew_invitations".

namespace LocalServer {
namespace {

constexpr const char* invitationsKind = "crew_invitations";
constexpr const char* expiryEvent = "crew_invitation_expired";
constexpr int secondsToAnswer = 7 * 86'400;

// Collects the matches before the caller acts on them, so that a caller can remove invitations
// while it loops over the result. The elements refer to the stored documents: `GetReceived` marks
// invitations as read through them.
std::vector<DictionaryRef> InvitationsWhere(State& state, const char* path, int id) {
    std::vector<DictionaryRef> invitations;
    for (const std::string& inviteId : state.IdsWhere(invitationsKind, path, id))
        invitations.push_back(state.Document(invitationsKind, inviteId));
    return invitations;
}

// The recount has to follow the removal, because it looks at the documents that are left. The
// expiry event stays scheduled.
void WithdrawInvitation(State& state, const DictionaryRef& invitation) {
    const Player invited(state, invitation.At("to_user_id").As<int>());
    state.Remove(invitationsKind, invitation.At("invite_id").As<int>());
    UpdateInvitationAndApplicationCounts(invited);
}

void WithdrawAllWhere(State& state, const char* path, int id) {
    for (const DictionaryRef& invitation : InvitationsWhere(state, path, id))
        WithdrawInvitation(state, invitation);
}

/// Invites a player to the crew. If they have already applied to it, admits them at once.
void SendInvitation(Call& call, const Player& player) {
    const int crewId = RequireOwnCrew(call, player, CrewPower::Admit);
    const Player invited(call.state, call.Int("to_user_id"));
    RequireMayContact(player, invited);
    // An applicant passes this check, because `CrewIdOf` returns null for them.
    if (CrewIdOf(invited) == crewId)
        throw Refusal("This player is already in your Crew.");
    // Keeps it to one invitation per crew and player, so `FindInvitation` can return the first
    // match.
    if (FindInvitation(call.state, crewId, invited.Id()))
        throw Refusal("Your Crew has already invited this player.");
    // Covers both ways below, as `Admit` itself doesn't check the size of the crew.
    RequireMayJoin(invited, crewId);
    // "group_info" names the crew for applicants too. Members were refused above, so a match here
    // means an application.
    const bool hasApplied = invited["group_info"].Get("group_id") == Value(crewId);
    if (hasApplied)
        return Admit(invited, crewId);
    const int id = call.state.NextNumber(invitationsKind);
    // An invitation sent at 1,000,000 expires at 1,604,800, seven days later.
    const int64_t expiry = call.state.Now() + secondsToAnswer;
    call.state.Add(invitationsKind, id,
                   {{"invite_id", id},
                    {"group_id", crewId},
                    {"from_user_id", player.Id()},
                    {"to_user_id", invited.Id()},
                    {"expire_date", expiry},
                    {"read", false}});
    call.state.Schedule(expiry, expiryEvent, {{"invite_id", id}});
    UpdateInvitationAndApplicationCounts(invited);
    AlertAboutCrew(invited, "You've been invited to join the Crew {0}.", crewId);
}

void CancelInvitation(Call& call, const Player& player) {
    const int crewId = RequireOwnCrew(call, player, CrewPower::Admit);
    // If the invitation has already been answered or has expired, the call succeeds without doing
    // anything.
    if (const auto invitation = FindInvitation(call.state, crewId, call.Int("to_user_id")))
        WithdrawInvitation(call.state, *invitation);
}

/// Returns an invitation in the form in which answers contain it. The caller adds the crew, or the player who is
/// invited.
DictionaryRef RecordForAnswer(State& state, const DictionaryRef& invitation) {
    // The copy keeps the members that are added for the answer out of the saved document.
    const DictionaryRef record = invitation.Clone();
    record["from_username"] = Player(state, invitation.At("from_user_id").As<int>())["user"].Get("username");
    return record;
}

void GetSent(Call& call, const Player& player) {
    const ListRef sent = ListAt(call.answer, "sent_group_invites");
    // No power is required here, so a member of any role can see the list.
    for (const DictionaryRef& saved : InvitationsWhere(call.state, "group_id", RequireOwnCrew(call, player))) {
        const DictionaryRef invitation = RecordForAnswer(call.state, saved);
        invitation["to_user"] = ProfileOf({call.state, saved.At("to_user_id").As<int>()});
        sent.Add(invitation);
    }
}

void GetReceived(Call& call, const Player& player) {
    const ListRef received = ListAt(call.answer, "group_invites");
    for (const DictionaryRef& saved : InvitationsWhere(call.state, "to_user_id", player.Id())) {
        const DictionaryRef invitation = RecordForAnswer(call.state, saved);
        invitation["group"] = CrewCard(call.state, saved.At("group_id").As<int>());
        received.Add(invitation);
        // The record was copied before this, so the answer still shows a new invitation as unread.
        // The next call shows it as read.
        saved["read"] = true;
    }
    UpdateInvitationAndApplicationCounts(player);
}

// Comparing the id as well rejects an outdated request: if invitation 7 has expired and the crew
// has sent number 12 since, a call that names 7 is refused.
DictionaryRef RequireInvitation(const Call& call, const Player& player) {
    const auto invitation = FindInvitation(call.state, call.Int("group_id"), player.Id());
    if (!invitation || invitation->At("invite_id") != Value(call.Int("invite_id")))
        throw Refusal("This invitation is no longer valid. Ask the Crew for a new one.");
    return *invitation;
}

void AcceptInvitation(Call& call, const Player& player) {
    // Must come first: a player who joins a crew loses all invitations, so the next check would only say that the
    // invitation is no longer valid.
    RequireNoCrew(player);
    RequireInvitation(call, player);
    RequireUnfolded(player, "GROUP");
    // Checked again although `SendInvitation` did so, because the crew may have filled up in the
    // meantime. `JoinCrewAs` doesn't check this.
    RequireMayJoin(player, call.Int("group_id"));
    JoinCrewAs(player, call.Int("group_id"), CrewRole::Member);
}

const Feature feature([](Game& game) {
    game.AddMember({.key = "group_invite_count"});
    game.AddMember({.key = "group_invite_unread_count"});
    game.OnDeletedPlayer(WithdrawInvitationsTo);
    game.AddEvent(expiryEvent, [](State& state, const DictionaryRef& arguments) {
        // Finds nothing if the invitation was answered or withdrawn before its time ran out.
        if (const auto invitation = state.Find(invitationsKind, arguments.At("invite_id").As<int>()))
            WithdrawInvitation(state, *invitation);
    });
    game.AddCall("game/group/send_invite/", SendInvitation);
    game.AddCall("game/group/cancel_invite/", CancelInvitation);
    game.AddCall("game/group/get_group_invitations/", GetSent);
    game.AddCall("game/group/get_invites_for_user/", GetReceived);
    game.AddCall("game/group/accept_invite/", AcceptInvitation);
    game.AddCall("game/group/reject_invite/", [](Call& call, const Player& player) {
        WithdrawInvitation(call.state, RequireInvitation(call, player));
    });
});

} // namespace

std::optional<DictionaryRef> FindInvitation(State& state, int crewId, int toUserId) {
    for (const DictionaryRef& invitation : InvitationsWhere(state, "to_user_id", toUserId)) {
        if (invitation.At("group_id") == Value(crewId))
            return invitation;
    }
    return std::nullopt;
}

// Counts everything anew instead of adding or subtracting one, so repeated calls do no harm.
void UpdateInvitationAndApplicationCounts(const Player& player) {
    const std::vector<DictionaryRef> invitations = InvitationsWhere(player.state, "to_user_id", player.Id());
    const auto isUnread = [](const DictionaryRef& invitation) { return invitation.At("read") == Value(false); };
    // For a member of a crew, clients show the "group_invite_count" as the number of applications, and ignore the
    // unread invitations.
    const size_t applicationCount = ApplicantsToReviewBy(player).size();
    // A player without a crew who has three invitations, one of them read, gets the counts 3 and
    // 2. A member gets the number of applicants instead, which is 0 if their role can't admit
    // anybody.
    player["group_invite_count"] = static_cast<int>(CrewIdOf(player) ? applicationCount : invitations.size());
    player["group_invite_unread_count"] = static_cast<int>(std::ranges::count_if(invitations, isUnread));
}

void WithdrawInvitations(State& state, int crewId) {
    WithdrawAllWhere(state, "group_id", crewId);
}

void WithdrawInvitationsTo(const Player& player) {
    WithdrawAllWhere(player.state, "to_user_id", player.Id());
}

} // namespace LocalServer
