#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Counts that the player has done something, for prerequisites, quests and contests. `name` is a key of the table
/// "action_records".
void CountAction(const Player& player, const std::string& name);

} // namespace LocalServer
