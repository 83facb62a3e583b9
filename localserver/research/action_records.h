#pragma once

#include "localserver/core/player.h"

namespace LocalServer {

/// Counts one of the actions of the table "action_records", which quests can ask for.
void CountAction(const Player& player, const std::string& name);

} // namespace LocalServer
