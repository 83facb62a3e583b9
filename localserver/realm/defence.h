#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

// A home is defended by the owner's heroes who are set to defend it, and by heroes that crewmates have sent to help.

/// Refuses the call unless the player may help to defend that home. Ends the player's own shield.
void PrepareDefence(const Player& player, const ValueDictionary& home);
/// Counts a march that has just set out among the helpers of that home.
void JoinDefence(State& state, const ValueDictionary& march, const ValueDictionary& home);
/// Stations a march that has arrived to help. Returns false when the home has moved or its owner is no longer a
/// crewmate.
bool StayToDefend(const Player& helper, const ValueDictionary& march, const ValueDictionary& home);
/// Updates the number of helpers that clients show at the home. It includes those that are still on the way.
void UpdateDefence(State& state, const ValueDictionary& home);

/// The player's own heroes who are at home to defend it.
std::vector<ValueDictionary> DefendersAtHome(const Player& player);
/// The marches of crewmates that have arrived to defend the home.
std::vector<ValueDictionary> HelpersAt(State& state, const ValueDictionary& home);

/// Called when a player has left a crew. Sends home the player's heroes who defend a former crewmate, and the heroes of
/// former crewmates who defend the player.
void EndFormerDefence(const Player& player);

} // namespace LocalServer
