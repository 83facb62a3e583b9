#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// Returns the neighbour's heroes who are at home, not exhausted, and not being healed. Returns none if the neighbour
/// can't have any more marches at the same time.
std::vector<int> HeroesToSend(const Player& neighbour);
bool HasHeroToSend(const Player& neighbour);
/// Returns the parameters of a call that sends a hero to a site.
DictionaryRef MarchParameters(const DictionaryRef& site, Intent intent, int heroType);
/// Makes the neighbour send one of their free heroes to a site, and returns the march. `moreParameters` adds parameters
/// to the call. Throws a `Refusal` if no hero can go.
DictionaryRef SendAnyHero(const Player& neighbour, const DictionaryRef& site, Intent intent,
                          const DictionaryRef& moreParameters = {});
/// Makes the neighbour send this hero to a site, and returns the march. `moreParameters` adds parameters to the call.
DictionaryRef SendHero(const Player& neighbour, int hero, const DictionaryRef& site, Intent intent,
                       const DictionaryRef& moreParameters = {});
/// Makes the neighbour recall the march after this number of seconds, unless it has set out for home by then.
void RecallLater(const Player& neighbour, int seconds, const DictionaryRef& march);

/// Makes the neighbour call for a rally against a site. Up to two other neighbours in the crew join it.
void LeadRally(const Player& leader, const DictionaryRef& site, Intent intent);
/// Makes up to two neighbours from the leader's crew join the rally, one after the other.
void SendCrewmatesToRally(const Player& leader, const DictionaryRef& march);

} // namespace LocalServer
