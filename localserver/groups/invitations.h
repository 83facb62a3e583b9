#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Returns the crew's invitation to that player, or null if there is none. The "invite_id" and the "group_id" in it are
/// the parameters for accepting it.
std::optional<DictionaryRef> FindInvitation(State& state, int crewId, int toUserId);
/// Updates the player's "group_invite_count" and "group_invite_unread_count", the numbers of all and of unread
/// invitations to crews. If the player is in a crew, "group_invite_count" is instead the number of applications that
/// they may answer.
void UpdateInvitationAndApplicationCounts(const Player& player);
/// Withdraws all invitations that the crew has sent.
void WithdrawInvitations(State& state, int crewId);
/// Withdraws all invitations that the player has received.
void WithdrawInvitationsTo(const Player& player);

} // namespace LocalServer
