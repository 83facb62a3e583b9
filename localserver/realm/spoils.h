#pragma once

#include "localserver/core/reward.h"

namespace LocalServer {

/// How much of each resource nobody can take from the player's home.
int64_t ProtectedAmount(const Player& player);

// These take of what is not protected, and share it out evenly among the winners' marches. What a hero can't carry
// stays where it is. They return it as the "encounter_loot" of a report.

/// A quarter of it, since the player has to live on. The winners get some Status besides.
ValueList ShareSpoils(const Player& loser, const std::vector<ValueDictionary>& winners);
/// All that a march carries.
ValueList ShareLootOf(const Player& loser, const ValueDictionary& march, const std::vector<ValueDictionary>& winners);

} // namespace LocalServer
