#pragma once

#include "localserver/realm/encounters.h"

namespace LocalServer {

/// The stats that hired allies raise. Clients call the bonus for the first stat "biome1_attack_multiplier", the bonus
/// for the second "biome2_attack_multiplier", and so on.
constexpr std::array statsRaisedByAllies{"fitness", "wits", "charm", "style", "luck"};
/// Returns the key of the bonus for the stat with this index in `statsRaisedByAllies`.
std::string KeyOfAllyBonus(size_t statIndex);

// The next two functions make the parties of an encounter from players' heroes and from rivals.

Party PartyOf(const Player& player, Side side, const std::vector<DictionaryRef>& heroes);
Party RivalsAt(const DictionaryRef& site);

/// Returns a hero's stat, including the effects of the hero's own skills.
int StatWithSkills(const DictionaryRef& hero, const char* stat);
/// Returns the sum of all `fightStats` of the player's own heroes, including the effects of the heroes' skills. Allies
/// don't count.
int64_t PowerOf(const Player& player);

} // namespace LocalServer
