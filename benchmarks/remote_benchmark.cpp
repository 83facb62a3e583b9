/*
 * Starts a local server with one route that returns the number it was sent, and calls it in two
 * ways. Calls sends a number through the remote client, runs frames until a callback reports the
 * end, and compares the number that its response hook received. CurlOnly posts the same field with
 * one reused curl handle and checks only that the transfer succeeded.
 */
#include "engine/frame/frame_loop.h"
#include "localserver/server.h"
#include "net/client_information_provider.h"
#include "net/http_socket_remote_client.h"
#include "net/remote_client_configuration.h"

#include <benchmark/benchmark.h>
#include <curl/curl.h>
#include <unistd.h>

// Measures 1,000 small calls to the local server, one after another over the same TLS connection. `Calls` uses the
// remote client, and measures until its callbacks run. `CurlOnly` uses nothing but libcurl, for comparison.

namespace Nuvo {
namespace {

constexpr int callCount = 1000;
constexpr const char* path = "game/echo/";

struct EchoServer {
    EchoServer() {
        // The route is open to anyone, because the client below has no access token.
        server.Serve(
            path, [](LocalServer::Call& call) { call.answer["gold"] = call.Int("gold"); }, LocalServer::Access::Anyone);
    }
    ~EchoServer() { std::filesystem::remove_all(folder); }

    // The process id keeps the folders of simultaneous runs apart. The folder is declared before
    // the server, which needs its path.
    std::filesystem::path folder = std::filesystem::temp_directory_path() / Format("pellory-bench-{0}", getpid());
    LocalServer::Server server{{.folder = folder}};
};

// Answers the client's questions about the application with fixed values. It is also the object
// with which the response hook is registered.
struct Application : Object, IClientInformationProvider {
    std::optional<std::string> AccessToken() const override { return std::nullopt; }
    std::string BundleId() const override { return "bench"; }
    int ChannelId() const override { return 16; }
    std::string ClientId() const override { return "bench"; }
    std::string Locale() const override { return "en"; }
    std::string PackageName() const override { return "bench"; }
    std::string Version() const override { return "1"; }
    std::string ClientVersion() const override { return "1"; }
};

void Calls(benchmark::State& state) {
    const EchoServer echo;
    // Declared before the client, which holds a pointer to it, and therefore destroyed after it.
    Application application;
    const auto client = New<HttpSocketRemoteClient>(
        RemoteClientConfiguration::Load(echo.server.WriteClientConfiguration()), &application);
    // The numbers sent start at 0, so -1 can't be mistaken for the first answer.
    int gold = -1;
    client->AddResponseHook("gold", {&application, [&](int amount) { gold = amount; }});

    for (auto _ : state) {
        for (int i = 0; i < callCount; ++i) {
            // Both callbacks end the wait, so a failed call doesn't block the loop. The failure
            // shows afterwards, because the hook has not delivered the new number.
            bool hasEnded = false;
            client->PerformRemoteCall(
                path, {{"gold", i}}, [&](const Value&) { hasEnded = true; },
                [&](const Value&, const std::string&) { hasEnded = true; });
            // Runs the frames without the usual pause between them. Otherwise the benchmark would measure the frame
            // rate.
            while (!hasEnded) {
                FrameLoop::RunFrame();
                client->ProcessResponseActions();
            }
            if (gold != i)
                return state.SkipWithError("A call failed");
        }
    }
}

// Curl calls this for each part of the body, so the bytes are appended. Returning a number other
// than the one received would make curl abort the transfer.
size_t Append(char* bytes, size_t, size_t count, void* body) {
    static_cast<std::string*>(body)->append(bytes, count);
    return count;
}

void CurlOnly(benchmark::State& state) {
    const EchoServer echo;
    // The handle keeps its connection open between transfers, so the calls can share it. The
    // pointer also cleans up when the benchmark returns early.
    const std::unique_ptr<CURL, void (*)(CURL*)> handle(curl_easy_init(), curl_easy_cleanup);
    CURL* curl = handle.get();
    std::string body;
    curl_easy_setopt(curl, CURLOPT_URL,
                     Format("https://{0}:{1}/{2}", echo.server.host, echo.server.Port(), path).c_str());
    // Makes curl verify the connection against the local server's own certificate.
    curl_easy_setopt(curl, CURLOPT_CAINFO, echo.server.CertificateFile().c_str());
    curl_easy_setopt(curl, CURLOPT_PROXY, "");
    // Turns HTTP statuses of 400 and above into errors, so that the result check below notices
    // them.
    curl_easy_setopt(curl, CURLOPT_FAILONERROR, 1L);
    curl_easy_setopt(curl, CURLOPT_WRITEFUNCTION, Append);
    curl_easy_setopt(curl, CURLOPT_WRITEDATA, &body);

    for (auto _ : state) {
        for (int i = 0; i < callCount; ++i) {
            body.clear();
            // The string is temporary, so curl has to copy it. With CURLOPT_POSTFIELDS, it would
            // keep a pointer to memory that is already freed when the transfer starts.
            curl_easy_setopt(curl, CURLOPT_COPYPOSTFIELDS, ("gold=" + std::to_string(i)).c_str());
            if (curl_easy_perform(curl) != CURLE_OK)
                return state.SkipWithError("A call failed");
        }
    }
}

// Much of each call is spent waiting, which processor time would leave out. One iteration makes
// 1,000 calls, so a result in milliseconds is also the number of microseconds per call.
BENCHMARK(Calls)->Name("Remote/Calls")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK(CurlOnly)->Name("Remote/CurlOnly")->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace Nuvo
