#pragma once

#include "localserver/realm/battle_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// Refuses the call unless the player may attack who lives or is there. Gives up the player's own shield.
void PrepareAttack(const Player& player, const ValueDictionary& site, const Player& target, Intent intent);
/// Why a march can no longer attack the home that it has reached, if it cannot.
std::optional<Outcome> ObstacleAt(State& state, const ValueDictionary& march, const ValueDictionary& home);
/// Tells the owner why there was no fight.
void ReportInterruption(const Player& owner, const ValueDictionary& march, const ValueDictionary& site,
                        const Player& target, Outcome outcome);

} // namespace LocalServer
