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
    /// Each attempt asks for the token once.
    mutable int requestsBuilt = 0;
};

/// A remote client without an application, served once a frame, and a record of what its callers heard.
class RemoteFixture : public EngineTest {
protected:
    RemoteFixture();
    void TearDown() override;

    void CreateClient(const RemoteClientOptions& options = {});

    /// Records "<label> ok" or "<label> failed: <message>", and keeps the answer.
    RemoteSuccessCallback<> Success(std::string label = "call");
    RemoteFailureCallback<> Failure(std::string label = "call");
    void Call(const std::string& path, const RemoteParameters& data = {}, const RemoteCallOptions& options = {});

    /// Hooks `key` and records "<key>=<JSON>".
    void Watch(const std::string& key);
    /// Records "connected" and "disconnected".
    void Connect();

    /// Fails the test off the main thread.
    void Record(std::string event);
    std::vector<std::string> TakeEvents() { return std::exchange(events, {}); }

    LogCapture log;
    /// Makes the three retry waits 2.5, 4.5 and 5.5 seconds.
    ScopedRandom random{[] { return 0.5; }};
    Object owner;
    TestClientInformation information;
    Ref<RemoteClientConfiguration> config = New<RemoteClientConfiguration>();
    Ref<RemoteClient> client;
    std::vector<std::string> events;
    Value lastAnswer;
};

/// The same over a scripted network.
class ScriptedRemoteFixture : public RemoteFixture {
protected:
    ScriptedRemoteFixture();

    /// Ends the latest transfer and runs the frame that delivers it.
    void Answer(const std::string& body, int status = 200);

    ScriptedNetwork network;
};

} // namespace Nuvo
