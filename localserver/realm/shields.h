#pragma once

#include "localserver/core/call.h"

namespace LocalServer {

/// Whether a shield protects this home from attacks now.
bool IsShielded(State& state, const DictionaryRef& home);
/// Uses an item that protects the player's home with a shield. The new shield replaces an earlier one.
void RaiseShield(const Call& call, const Player& player, const Value& item);
/// Shields the player's home until `end`. Ends the shield if this time isn't in the future.
void SetShield(const Player& player, int64_t end);
void DropShield(const Player& player);
/// Prevents the player from using a shield for a while, because they attack another player. This lasts longer if the
/// target's home has a lower level than the player's own home.
void ForbidShieldAfterAttack(const Player& player, int targetLevel);

} // namespace LocalServer
