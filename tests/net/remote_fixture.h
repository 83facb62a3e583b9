#pragma once

#include "net/client_information_provider.h"
#include "net/http_socket_remote_client.h"
#include "net/remote_client_configuration.h"
#include "runtime/random.h"
#include "tests/engine/engine_fixture.h"
#include "tests/platform/scripted_network.h"
#include "tests/support/log_capture.h"

namespace Nuvo {

struct TestClientInformation : Object, IClientInformationProvider {
    std::optional<std::string> AccessToken() const override {
        ++requestsBuilt;
        return accessToken;
    }
    std::string BundleId() const override { return "org.example.game"; }
    int ChannelId() const override { return 16; }
    std::string ClientId() const override { return BundleId(); }
    std::string Locale() const override { return locale; }
    std::string PackageName() const override { return "game"; }
    std::string Version() const override { return "1.2"; }
    std::string ClientVersion() const override { return "34"; }

    std::optional<std::string> accessToken;
    std::string locale;
    /// Counts the calls of `AccessToken`. The client makes one for each request that it builds.
    mutable int requestsBuilt = 0;
};

/// A remote client without an application. `events` lists the calls of its callbacks and hooks.
class RemoteFixture : public EngineTest {
protected:
    RemoteFixture();
    void TearDown() override;

    void CreateClient(const RemoteClientOptions& options = {});

    /// This and `Failure` return callbacks that record "<label> ok" or "<label> failed: <message>", and keep the answer
    /// in `lastAnswer`.
    RemoteSuccessCallback<> Success(std::string label = "call");
    RemoteFailureCallback<> Failure(std::string label = "call");
    void Call(const std::string& path, const RemoteParameters& data = {}, const RemoteCallOptions& options = {});

    /// Adds a hook for `key` that records "<key>=<JSON>".
    void Watch(const std::string& key);
    /// Opens the WebSocket. Records "connected" when it is open, and "disconnected" when it closes.
    void Connect();

    /// Adds to `events`. Fails the test if it isn't called on the main thread.
    void Record(std::string event);
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

    LogCapture log;
    /// Makes the client wait 2.5, 4.5 and 5.5 seconds before its first three retries.
    ScopedRandom random{[] { return 0.5; }};
    Object owner;
    TestClientInformation information;
    Ref<RemoteClientConfiguration> config = New<RemoteClientConfiguration>();
    Ref<RemoteClient> client;
    std::vector<std::string> events;
    Value lastAnswer;
};

/// A remote client without a real network. The test itself answers the requests.
class ScriptedRemoteFixture : public RemoteFixture {
protected:
    ScriptedRemoteFixture();

    /// Answers the latest request, and runs the frame in which the client receives the answer.
    void Answer(const std::string& body, int status = 200);

    ScriptedNetwork network;
};

} // namespace Nuvo
