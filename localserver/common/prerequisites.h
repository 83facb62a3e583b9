#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Judges the "prerequisites" of a table's record as the client does. `Game::AddPrerequisite` adds a group.
bool AreMet(const Player& player, const Value& prerequisites);
void RequireMet(const Player& player, const Value& prerequisites);
/// Refuses the call until the feature with that key has been unlocked.
void RequireUnfolded(const Player& player, std::string_view key);

} // namespace LocalServer
