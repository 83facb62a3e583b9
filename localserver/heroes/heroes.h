#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// The record of a hero, which is added for one whom the player has not met.
ValueDictionary RecordOfHero(const Player& player, int heroType);
/// The call's "hero_type". Refuses the call unless the hero is one of the player's.
ValueDictionary HiredHero(const Call& call, const Player& player);

/// What a tier of that hero takes and brings. Null above the last one.
const Value& TierRow(const ValueDictionary& hero, int tier);
int StatOf(const ValueDictionary& hero, const char* name);
int MaxHealthOf(const ValueDictionary& hero);

/// How much leads to the tier's last level. None or less once that is reached.
int64_t ExperienceToCap(const ValueDictionary& hero);

/// Makes the hero one of the player's, whatever shards there are.
void Hire(const Player& player, int heroType);
/// The same, and has them move into a free bedroom, if there is one, to defend the home.
void Welcome(const Player& player, int heroType);
void SetRank(const ValueDictionary& hero, int rank);
/// Changes the hero's experience or tier, and with it the level and the health. What was missing of the health
/// is still missing.
void Improve(const Player& player, const ValueDictionary& hero, const char* member, int64_t value);
/// Takes some of the hero's health, and as much of what a rest will bring it to.
void Hurt(const Player& player, const ValueDictionary& hero, int loss);
/// With the least experience of that level, and in full health.
void SetHeroLevel(const Player& player, int heroType, int level);

} // namespace LocalServer
