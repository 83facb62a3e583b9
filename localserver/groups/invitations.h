#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// With what its answer names: "invite_id" and "group_id".
std::optional<ValueDictionary> FindInvitation(State& state, int crewId, int toUserId);
/// Shows the player how many there are to answer: the applications to the crew, or for one without a crew what others
/// have sent.
void CountInvitations(const Player& player);
/// All that a crew has sent, as when it ends.
void WithdrawInvitations(State& state, int crewId);
/// Whoever has a crew has no more use for them.
void WithdrawInvitationsTo(const Player& player);

} // namespace LocalServer
