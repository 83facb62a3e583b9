#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

// A home is defended by the owner's heroes who are set to defend it, and by heroes that crewmates have sent to help.

/// Refuses the call if the player may not send a hero to help defend `home`. Otherwise, ends the shield that protects
/// the player's own home.
void CheckDefenceAndDropShield(const Player& player, const DictionaryRef& home);
/// Adds a march to the helpers who defend `home`. Must be called when the march sets out.
void JoinDefence(State& state, const DictionaryRef& march, const DictionaryRef& home);
/// Makes a march that has arrived stay at `home` to defend it. Returns false if the home has moved, or if its owner is
/// no longer a crewmate.
bool StayToDefend(const Player& helper, const DictionaryRef& march, const DictionaryRef& home);
/// Updates the number of helpers that clients show at the home. It includes those that are still on the way.
void UpdateDefenceHelperCount(State& state, const DictionaryRef& home);

/// Returns the player's own heroes who can defend the home now, the healthiest first.
std::vector<DictionaryRef> DefendersAtHome(const Player& player);
/// Returns the marches of crewmates that have arrived to defend the home.
std::vector<DictionaryRef> HelpersAt(State& state, const DictionaryRef& home);

/// Sends home the player's heroes who defend a former crewmate, and the heroes of former crewmates who defend the
/// player. Must be called after a player has left a crew.
void EndDefenceOfFormerCrewmates(const Player& player);

} // namespace LocalServer
