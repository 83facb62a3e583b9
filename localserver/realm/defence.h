#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

// A home is defended by the heroes who are there for that, and by those of crewmates who have come to help.

/// Refuses the call unless the player may help to defend that home. Gives up the player's own shield.
void PrepareDefence(const Player& player, const ValueDictionary& home);
/// For a march that has just set out.
void JoinDefence(State& state, const ValueDictionary& march, const ValueDictionary& home);
/// False for one who is not welcome any more.
bool StayToDefend(const Player& helper, const ValueDictionary& march, const ValueDictionary& home);
/// Counts again who is there or on the way.
void UpdateDefence(State& state, const ValueDictionary& home);

/// The player's own heroes who are at home to defend it.
std::vector<ValueDictionary> DefendersAtHome(const Player& player);
/// The marches of crewmates that have arrived.
std::vector<ValueDictionary> HelpersAt(State& state, const ValueDictionary& home);

/// Ends what the player does for others, and others do for the player, unless they are still in one crew.
void EndFormerDefence(const Player& player);

} // namespace LocalServer
