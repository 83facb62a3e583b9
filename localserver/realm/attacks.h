#pragma once

#include "localserver/realm/battle_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// Whether a march with this intent attacks another player, at home, at a job or in a lobby.
bool IsAttack(Intent intent);
/// Refuses the call unless the player may attack the home at this site, or the march there that the call names. Ends
/// the player's own shield, and prevents a new one for a while.
void PrepareAttack(const Call& call, const Player& player, const ValueDictionary& site, Intent intent);
/// The march that `march` attacks, or null when that can no longer be attacked at the site.
std::optional<ValueDictionary> TargetOf(State& state, const ValueDictionary& march);

/// The reason why a march that has arrived can no longer attack, or null when it can.
std::optional<Outcome> ObstacleTo(State& state, const ValueDictionary& march, const ValueDictionary& site);
/// Reports to the attackers why there was no fight. The target is only told about an attack that was called off.
void ReportInterruption(const Player& owner, const ValueDictionary& march, const ValueDictionary& site,
                        Outcome outcome);

} // namespace LocalServer
