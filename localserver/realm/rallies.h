#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

// A rally's leader sets out only after a while. Until then crewmates can join at the leader's home.

/// Whether the player has researched them.
bool MayRally(const Player& player);
bool IsRally(const ValueDictionary& march);
/// The seconds that the call asks for. Refuses the call of one who may not gather a crew, or not for so long.
int RallyDuration(const Call& call, const Player& player);
void StartRally(const Player& leader, const ValueDictionary& march, const ValueDictionary& site);

/// For a march that has just set out. Refuses the call unless there is still room and time in the rally that it names.
void JoinRally(const Call& call, const Player& player, const ValueDictionary& march);
/// False when the others have left without it.
bool WaitForRally(State& state, const ValueDictionary& march);

/// Those who have come in time.
std::vector<ValueDictionary> JoinersOf(State& state, const ValueDictionary& leader);
/// Sends everybody else home.
void EndRally(State& state, const ValueDictionary& leader);

} // namespace LocalServer
