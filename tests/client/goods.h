#pragma once

#include "tests/localserver/test_server.h"

namespace Pellory {

/// What the client shows of the player's goods, by the names of the server's members.
ValueDictionary ShownGoods();
/// What is shown but the server does not hold so, a line for each difference.
std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server);
/// The same for a client in another process.
std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server, int userId, const ValueDictionary& shownGoods);

} // namespace Pellory
