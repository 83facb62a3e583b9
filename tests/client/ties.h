#pragma once

#include "tests/localserver/test_server.h"

namespace Pellory {

/// What the client shows of the player among others, a line for each friend, crewmate, march and so on.
std::set<std::string> ShownTies();
/// The same by the server's save.
std::set<std::string> SavedTies(LocalServer::TestServer& server, int userId);

} // namespace Pellory
