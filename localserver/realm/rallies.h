#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

// The leader of a rally doesn't set out immediately. Until the leader leaves, crewmates can join the rally at the
// leader's home.

/// Whether the player may take part in rallies, which research unlocks.
bool MayRally(const Player& player);
bool IsRally(const DictionaryRef& march);
/// Returns the call's "rally_duration": for how many seconds the rally waits for others. Refuses the call if the player
/// may not start rallies, or if this duration isn't offered to the player.
int RallyDuration(const Call& call, const Player& player);
void StartRally(const Player& leader, const DictionaryRef& march, const DictionaryRef& site);

/// Lets a march that has just set out join the rally that the call names. Refuses the call if this isn't possible, for
/// example because the rally is full or leaves before the march can be there.
void JoinRally(const Call& call, const Player& player, const DictionaryRef& march);
/// Makes a march that has come to join a rally wait until the rally leaves. Returns false if the rally has already
/// left.
bool WaitForRally(State& state, const DictionaryRef& march);

/// Returns the marches that have joined the leader's rally and have arrived in time.
std::vector<DictionaryRef> ArrivedJoinersOf(State& state, const DictionaryRef& leadersMarch);
/// Ends the rally's activities, and sends home the marches that have joined the rally, but not the leader's own march.
void EndRally(State& state, const DictionaryRef& leadersMarch);

} // namespace LocalServer
