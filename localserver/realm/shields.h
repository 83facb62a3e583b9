#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// Whether a shield protects that home from attacks at the moment.
bool IsShielded(State& state, const ValueDictionary& home);
/// Uses an item that shields the player's home. The new shield replaces an earlier one.
void RaiseShield(const Call& call, const Player& player, const Value& item);
/// Shields the player's home until `end`.
void SetShield(const Player& player, int64_t end);
void DropShield(const Player& player);
/// Keeps the player from using a shield for a while, after an attack on a home of that level.
void PreventShield(const Player& player, int targetLevel);

} // namespace LocalServer
