/*
 * Each benchmark starts a server on a temporary folder, creates the requested number of players
 * and then times one kind of call through Post: moving a hero, logging in or creating another
 * player. The first two end with an error if a call doesn't return status 200.
 */
#include "localserver/server.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <benchmark/benchmark.h>
#include <unistd.h>

// Measures single calls without the network. The argument is the number of players that are created at the start.

namespace LocalServer {
namespace {

// Must be declared before the server that uses it. Locals are destroyed in reverse order, so the
// server is gone before its folder is deleted. The process id keeps simultaneous runs of the
// program apart.
struct Folder {
    ~Folder() { std::filesystem::remove_all(path); }

    std::filesystem::path path = std::filesystem::temp_directory_path() / Format("pellory-server-{0}", getpid());
};

// The number identifies the device, so the same number always describes the same one. The client
// information is JSON text inside a string, and the doubled braces stand for single ones.
DictionaryRef Device(const Server& server, int64_t number) {
    return {{"client_secret", server.ClientSecret()},
            {"client_information", Format(R"({{"udid": "bench-{0}"}})", number)}};
}

std::string CreatePlayer(Server& server, int64_t number) {
    const Reply reply = server.Post("game/auth/create_user/", Device(server, number));
    return Json::Parse(reply.body).Get("access_token").AsText();
}

void ServeCall(benchmark::State& state) {
    const Folder folder;
    Server server({.folder = folder.path, .isQuiet = true});
    std::string accessToken;
    // Only the token of the last player is kept, and all timed calls are made with it.
    for (int64_t number = 0; number < state.range(0); ++number)
        accessToken = CreatePlayer(server, number);

    int bedroom = 11;
    for (auto _ : state) {
        // Alternates between 12 and 11, so that no call repeats the assignment of the call before
        // it.
        bedroom = 23 - bedroom;
        const DictionaryRef move{{"hero_type", 1}, {"post_id", bedroom}, {"defending", true}};
        if (server.Post("game/hero/assign_hero", move, accessToken).status != 200)
            return state.SkipWithError("The call was refused");
    }
}

void ServeLogin(benchmark::State& state) {
    const Folder folder;
    Server server({.folder = folder.path, .isQuiet = true});
    for (int64_t number = 0; number < state.range(0); ++number)
        CreatePlayer(server, number);
    // Describes the device of the first player again, so at least one player must have been
    // created.
    const DictionaryRef login = Device(server, 0);
    login["grant_type"] = "urn:orvane:temporary:v1";
    for (auto _ : state) {
        if (server.Post("game/auth/oauth/", login).status != 200)
            return state.SkipWithError("The login was refused");
    }
}

void ServeNewcomer(benchmark::State& state) {
    const Folder folder;
    Server server({.folder = folder.path, .isQuiet = true});
    int64_t number = 0;
    while (number < state.range(0))
        CreatePlayer(server, number++);
    // The numbering continues where the setup stopped, so each newcomer has a new device. With the
    // argument 100 and 50 iterations, these are the numbers 100 to 149, and the server has 150
    // players at the end.
    for (auto _ : state)
        CreatePlayer(server, number++);
}

// The numbers of iterations are fixed. Otherwise the library would run each benchmark several times to find a suitable
// number, and all players would be created again each time.
BENCHMARK(ServeCall)
    ->Name("Server/Call")
    ->Arg(10)
    ->Arg(1000)
    ->Iterations(3000)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(ServeLogin)
    ->Name("Server/Login")
    ->Arg(20)
    ->Arg(2000)
    ->Iterations(500)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK(ServeNewcomer)
    ->Name("Server/Newcomer")
    ->Arg(100)
    ->Arg(400)
    ->Arg(2000)
    ->Iterations(50)
    ->MeasureProcessCPUTime()
    ->UseRealTime()
    ->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace LocalServer
