#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Judges the "prerequisites" of a table's record as the client does. `Game::AddPrerequisite` adds a group.
bool AreMet(const Player& player, const Value& prerequisites);
void RequireMet(const Player& player, const Value& prerequisites);
/// Whether the feature with that key has been unlocked.
bool IsUnfolded(const Player& player, std::string_view key);
/// Refuses the call until it has been.
void RequireUnfolded(const Player& player, std::string_view key);

} // namespace LocalServer
