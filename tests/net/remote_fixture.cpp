/*
 * Implements the fixtures that run a remote client on test frames and note its callbacks in
 * `events`. In each input phase the client first processes answers and then sends what is ready,
 * so a test must run a frame before it can see a result.
 */
#include "tests/net/remote_fixture.h"

#include "engine/frame/frame_loop.h"
#include "engine/frame/main_thread.h"

namespace Nuvo {

RemoteFixture::RemoteFixture() {
    const auto serve = [this] {
        // The local reference keeps the client alive through both steps, even if a callback
        // replaces or clears `client`.
        if (const Ref<RemoteClient> served = client) {
            served->ProcessResponseActions();
            served->SendReadyRequests();
        }
    };
    FrameLoop::On(FramePhase::Input).Add({&owner, serve});
}

void RemoteFixture::TearDown() {
    // The client goes first, while the engine that it runs on is still up.
    client = nullptr;
    EngineTest::TearDown();
}

void RemoteFixture::CreateClient(const RemoteClientOptions& options) {
    client = New<HttpSocketRemoteClient>(config, &information, options);
}

RemoteSuccessCallback<> RemoteFixture::Success(std::string label) {
    return [this, label](const Value& answer) {
        lastAnswer = answer;
        Record(label + " ok");
    };
}

RemoteFailureCallback<> RemoteFixture::Failure(std::string label) {
    return [this, label](const Value& answer, const std::string& message) {
        lastAnswer = answer;
        Record(label + " failed: " + message);
    };
}

void RemoteFixture::Call(const std::string& path, const RemoteParameters& data, const RemoteCallOptions& options) {
    client->PerformRemoteCall(path, data, Success(), Failure(), options);
}

void RemoteFixture::Watch(const std::string& key) {
    // The hook belongs to `owner`, so clearing the hooks of `owner` removes all that were added
    // here.
    client->AddResponseHook(key, {&owner, [this, key](const Value& data) { Record(key + "=" + Json::Write(data)); }});
}

void RemoteFixture::Connect() {
    client->Connect([this] { Record("connected"); }, [this] { Record("disconnected"); });
}

void RemoteFixture::Record(std::string event) {
    EXPECT_TRUE(MainThread::IsCurrent()) << event;
    events.push_back(std::move(event));
}

ScriptedRemoteFixture::ScriptedRemoteFixture() {
    config->appServerDomain = "app.test";
    config->appServerSecurePort = 8443;
    config->subscriptionServerDomain = "push.test";
    config->subscriptionServerPort = 9443;
    config->useSecureWebSocket = true;
    CreateClient();
}

void ScriptedRemoteFixture::Answer(const std::string& body, int status) {
    // Ending the transfer only hands over the answer. The callbacks run in the frame that follows.
    network.LastTransfer().End({.status = status, .statusText = "Status text", .body = body});
    RunFrames();
}

} // namespace Nuvo
