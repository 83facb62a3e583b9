#pragma once

#include "tests/localserver/test_server.h"

namespace Pellory {

/// Returns the player's possessions as the client knows them. The keys are the names of the server's members.
DictionaryRef ShownGoods();
/// Compares the player's possessions that the client knows with those that the server has saved. Returns texts that
/// describe the differences.
std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server);
/// Compares `shownGoods`, which a client in another process has reported, with the possessions that the server has
/// saved for the player. Returns the differences.
std::vector<std::string> GoodsAtOdds(LocalServer::TestServer& server, int userId, const DictionaryRef& shownGoods);

} // namespace Pellory
