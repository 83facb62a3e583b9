#pragma once

#include "localserver/realm/battle_reports.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// Whether a march with this intent attacks another player: at their home, at a job or in a lobby.
bool IsAttack(Intent intent);
/// Refuses the call if the player may not make this attack, which is against the home at `site` or against a march
/// there. Otherwise, ends the shield of the player's own home, and prevents a new one for a while.
void CheckAttackAndDropShield(const Call& call, const Player& player, const DictionaryRef& site, Intent intent);
/// Returns the march that `march` attacks. Null if it doesn't attack a march, or if its target can no longer be
/// attacked.
std::optional<DictionaryRef> AttackedMarchOf(State& state, const DictionaryRef& march);

/// Returns the reason why a march that has arrived can no longer attack. Null if it can.
std::optional<Outcome> ObstacleTo(State& state, const DictionaryRef& march, const DictionaryRef& site);
/// Reports to the attackers why there was no fight. The target only receives this report if a rally against them was
/// called off.
void ReportInterruption(const Player& owner, const DictionaryRef& march, const DictionaryRef& site, Outcome outcome);

} // namespace LocalServer
