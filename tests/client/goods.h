#pragma once

#include "tests/localserver/test_server.h"

namespace Pellory {

/// What the client shows of the player's goods but the server does not hold so, a line for each difference.
std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server);

} // namespace Pellory
