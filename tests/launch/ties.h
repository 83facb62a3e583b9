#pragma once

#include "tests/localserver/test_server.h"

namespace Pellory {

/// Returns what the client knows about the player's ties to others, with one text for each friend, crewmate, march and
/// so on.
std::set<std::string> ShownTies();
/// Returns what the server has saved about a player's friends, crewmates, marches and so on. The texts have the same
/// form as those from `ShownTies`, so that tests can compare both.
std::set<std::string> SavedTies(LocalServer::TestServer& server, int userId);

} // namespace Pellory
