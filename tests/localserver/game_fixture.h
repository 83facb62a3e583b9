#pragma once

#include "runtime/clock.h"
#include "runtime/json.h"
#include "tests/localserver/test_server.h"

namespace LocalServer {

/// A server with one player. Tests make the player's calls without a client.
class LocalServerGame : public testing::Test {
protected:
    Value Post(std::string_view path, const DictionaryRef& parameters, const TestPlayer& caller) {
        return Json::Parse(server.Post("game/" + std::string(path), parameters, caller.accessToken).body);
    }
    Value Post(std::string_view path, const DictionaryRef& parameters) { return Post(path, parameters, player); }

    void Wait(int seconds) { clock.Advance(TimeSpan::FromSeconds(seconds)); }

    ManualClock clock;
    TestServer server;
    const TestPlayer player = server.CreatePlayer();
};

} // namespace LocalServer
