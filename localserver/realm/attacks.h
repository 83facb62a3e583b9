#pragma once

#include "localserver/realm/battle_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// Whether it is a player who is attacked: at home, at a job or in a lobby.
bool IsAttack(Intent intent);
/// Refuses the call unless the player may attack who lives or is there. Gives up the player's own shield.
void PrepareAttack(const Call& call, const Player& player, const ValueDictionary& site, Intent intent);
/// The march that another attacks, as long as it is still there.
std::optional<ValueDictionary> TargetOf(State& state, const ValueDictionary& march);

/// Why a march cannot attack any more now that it is there, if so.
std::optional<Outcome> ObstacleTo(State& state, const ValueDictionary& march, const ValueDictionary& site);
/// Tells the attackers, and a target whom that concerns, why there was no fight.
void ReportInterruption(const Player& owner, const ValueDictionary& march, const ValueDictionary& site,
                        Outcome outcome);

} // namespace LocalServer
