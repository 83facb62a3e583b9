#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// The record of a hero, which is added for one whom the player has not met.
ValueDictionary RecordOfHero(const Player& player, int heroType);

/// Makes the hero one of the player's, whatever shards there are.
void Hire(const Player& player, int heroType);
/// With the least experience of that level, and in full health.
void SetHeroLevel(const Player& player, int heroType, int level);

} // namespace LocalServer
