#pragma once

#include "localserver/core/reward.h"
#include "localserver/realm/city.h"

namespace LocalServer {

enum class Intent { SoloPve = 1, Idle = 5, Gathering = 6, Dumping = 15 };

// A march is one hero who is out in the city: on the way to a site, stationed there, or on the way home.

Intent IntentOf(const ValueDictionary& march);
/// That of the rival, job, fund or lobby to which it set out.
int DefinitionIdOf(const ValueDictionary& march);
/// The hero's record in the owner's home.
ValueDictionary HeroOf(const Player& owner, const ValueDictionary& march);
void GoHome(const Player& owner, const ValueDictionary& march);
/// What the march carries is granted at home.
void AddLoot(const Player& owner, const ValueDictionary& march, const Reward& loot);

} // namespace LocalServer
