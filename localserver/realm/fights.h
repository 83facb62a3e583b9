#pragma once

#include "localserver/realm/encounters.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// Returns the party of the march's owner, followed by the parties of the players who have joined the rally and arrived
/// in time.
std::vector<Party> AttackersOf(const Player& owner, const DictionaryRef& march);

/// Plays the whole fight, and saves its report under the activity's id. If the attackers beat a player, also takes the
/// resources that this player loses. `ApplyFightResult` applies the rest of the result later.
void DecideFight(const Player& owner, const DictionaryRef& march, const DictionaryRef& activity,
                 const DictionaryRef& site);
/// Applies the result of the fight, and returns whether the attackers have won. `site` is null if the site no longer
/// exists.
bool ApplyFightResult(State& state, const DictionaryRef& activity, const std::optional<DictionaryRef>& site);
/// Whether that hero would win alone against the heroes who defend the host's home now.
bool WouldWin(const Player& attacker, int heroType, const Player& host);

} // namespace LocalServer
