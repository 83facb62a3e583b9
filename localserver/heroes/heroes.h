#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// Returns the player's record of this hero. If there is none yet, adds one, which says that the player has not hired
/// the hero.
DictionaryRef FindOrAddHero(const Player& player, int heroType);
/// Whether the player has hired this hero. False if `hero` is null.
bool IsHired(const Value& hero);
/// Returns the hero whom the call's "hero_type" names. Refuses the call unless the player has hired this hero.
DictionaryRef HiredHero(const Call& call, const Player& player);

/// Returns the row of the table "hero_tiers" for a tier of this hero. Null above the highest tier.
const Value& TierRow(const DictionaryRef& hero, int tier);
int StatOf(const DictionaryRef& hero, const char* name);
int MaxHealthOf(const DictionaryRef& hero);

/// Returns how much experience the hero still needs for the last level of their tier. This is 0 or less if they have
/// reached it.
int64_t ExperienceToLastLevelOfTier(const DictionaryRef& hero);

/// Gives the player a hero, even if the player has too few shards. The hero may bring some furniture, but doesn't move
/// into a bedroom yet.
void Hire(const Player& player, int heroType);
/// Gives the player a hero, even if the player has too few shards. If there is a free bedroom, the hero moves in and
/// defends the home.
void HireWithBedroom(const Player& player, int heroType);
void SetRank(const DictionaryRef& hero, int rank);
/// This function and the next one also update the hero's level. If the hero's maximum health rises or falls, their
/// current health changes by the same amount.
void SetExperience(const Player& player, const DictionaryRef& hero, int64_t experience);
void SetTier(const Player& player, const DictionaryRef& hero, int tier);
/// Reduces the hero's health, but not below 0. If the hero is being healed, this also reduces the health that they will
/// have afterwards.
void ReduceHealth(const Player& player, const DictionaryRef& hero, int loss);
/// Gives the hero this level, with the least experience for it and with full health. If the hero's tier doesn't allow
/// the level, the hero gets the highest level that the tier allows.
void SetHeroLevel(const Player& player, int heroType, int level);

} // namespace LocalServer
