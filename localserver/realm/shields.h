#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// Whether that home is, for now, not to be attacked.
bool IsShielded(State& state, const ValueDictionary& home);
/// Uses an item that shields the player's home, in place of an earlier shield.
void RaiseShield(const Call& call, const Player& player, const Value& item);
/// Until that time.
void SetShield(const Player& player, int64_t end);
void DropShield(const Player& player);
/// After an attack on a home of that level, the player goes without a shield for a while.
void PreventShield(const Player& player, int targetLevel);

} // namespace LocalServer
