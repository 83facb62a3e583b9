#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// The neighbour's heroes who are at home and well. The first is for errands, so it is the last to be asked for
/// anything else. None while as many are out as can be.
std::vector<int> HeroesToSend(const Player& neighbour);
bool CanGoOut(const Player& neighbour);
/// The parameters with which that hero is sent there.
ValueDictionary OrderTo(const ValueDictionary& site, Intent intent, int heroType);
/// Has the neighbour send out a hero, with parameters besides the order's own. Returns the march.
ValueDictionary SendOut(const Player& neighbour, const ValueDictionary& site, Intent intent,
                        const ValueDictionary& more = {});
/// The same for a certain one of them.
ValueDictionary SendHero(const Player& neighbour, int hero, const ValueDictionary& site, Intent intent,
                         const ValueDictionary& more = {});
/// The neighbour calls them home after so many seconds.
void CallBack(const Player& neighbour, int seconds, const ValueDictionary& march);

/// Has the neighbour call for a rally, which others of the crew join.
void GatherCrew(const Player& leader, const ValueDictionary& site, Intent intent);
/// Neighbours of the leader's crew join the rally one after the other.
void FollowLeader(const Player& leader, const ValueDictionary& march);

} // namespace LocalServer
