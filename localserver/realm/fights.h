#pragma once

#include "localserver/realm/encounters.h"
#include "localserver/realm/marches.h"

namespace LocalServer {

/// The march's owner, and those who came along.
std::vector<Party> AttackersOf(const Player& owner, const ValueDictionary& march);

/// Decides the fight, and writes its report under the activity's id.
void BeginFight(const Player& owner, const ValueDictionary& march, const ValueDictionary& activity,
                const ValueDictionary& site);
/// Whether the attackers have won. The site may have gone meanwhile.
bool EndFight(State& state, const ValueDictionary& activity, const std::optional<ValueDictionary>& site);
/// How it would go at that player's home just now.
bool WouldWin(const Player& attacker, int heroType, const Player& host);

} // namespace LocalServer
