#pragma once

#include "localserver/realm/marches.h"

namespace LocalServer {

/// Whether one of the neighbour's heroes is at home and well.
bool CanGoOut(const Player& neighbour);
/// The parameters with which that hero is sent there.
ValueDictionary OrderTo(const ValueDictionary& site, Intent intent, int heroType);
/// Has the neighbour send out a hero, with parameters besides the order's own. Returns the march.
ValueDictionary SendOut(const Player& neighbour, const ValueDictionary& site, Intent intent,
                        const ValueDictionary& more = {});
/// The neighbour calls them home after so many seconds.
void CallBack(const Player& neighbour, int seconds, const ValueDictionary& march);

/// Neighbours of the leader's crew join the rally one after the other.
void FollowLeader(const Player& leader, const ValueDictionary& march);

} // namespace LocalServer
