#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

// A rally's leader sets out only after a while. Until then crewmates can join at the leader's home.

/// Whether the player has researched rallies.
bool MayRally(const Player& player);
bool IsRally(const ValueDictionary& march);
/// How many seconds the rally waits for others, as the call asks. Refuses the call when the player may not start a
/// rally, or not one that waits for so long.
int RallyDuration(const Call& call, const Player& player);
void StartRally(const Player& leader, const ValueDictionary& march, const ValueDictionary& site);

/// Lets a march that has just set out join the rally that the call names. Refuses the call when the rally is full, or
/// leaves before the march can be there.
void JoinRally(const Call& call, const Player& player, const ValueDictionary& march);
/// Stations a march that has arrived to join a rally. Returns false when the rally has already left.
bool WaitForRally(State& state, const ValueDictionary& march);

/// The marches that have joined the leader in time.
std::vector<ValueDictionary> JoinersOf(State& state, const ValueDictionary& leader);
/// Ends the rally's activities, and sends home the marches that have joined it. The leader's own march stays.
void EndRally(State& state, const ValueDictionary& leader);

} // namespace LocalServer
