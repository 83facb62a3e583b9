#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Whether the player meets the "prerequisites" of a table's row. The result must be the same as in the client.
bool AreMet(const Player& player, const Value& prerequisites);
void RequireMet(const Player& player, const Value& prerequisites);
/// Whether the player has unlocked the feature that has this key in the table "unfoldings".
bool IsUnfolded(const Player& player, std::string_view key);
/// Refuses the call unless the player has unlocked the feature that has this key in the table "unfoldings".
void RequireUnfolded(const Player& player, std::string_view key);

} // namespace LocalServer
