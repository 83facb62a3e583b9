#pragma once

#include "platform/network/network.h"
#include "runtime/value.h"

namespace Engine {

/// An HTTP request that waits for the test to end it. Only the first ending counts.
class ScriptedTransfer final : public HttpTransfer {
public:
    ScriptedTransfer(HttpRequest request, HttpClient::Handler onEnded);

    void Answer(const ValueDictionary& body = {}, int status = 200);
    void Fail(std::string error) { End({.outcome = HttpOutcome::Error, .error = std::move(error)}); }
    void End(HttpResponse response);
    void Cancel(HttpOutcome outcome) override { End({.outcome = outcome}); }

    /// It starts out waiting.
    void SetProgress(HttpProgress now) { progress = now; }

    const HttpRequest request;

private:
    HttpClient::Handler onEnded;
};

/// The server's end of a WebSocket, which opens and closes only when the test says so.
class ScriptedSocket {
public:
    ScriptedSocket(WebSocketRequest request, WebSocketHandlers handlers)
        : request(std::move(request)), handlers(std::move(handlers)) {}

    void Open() const { handlers.onOpen(); }
    void Receive(std::string text) const { handlers.onMessage(std::move(text)); }
    void End(int code = WebSocket::normalClosure, std::string reason = {}) const {
        handlers.onClosed(code, std::move(reason));
    }

    const WebSocketRequest request;
    std::vector<std::string> sent;
    /// The client has asked to close it, or has dropped it.
    bool isClosing = false;

private:
    WebSocketHandlers handlers;
};

/// The current network for as long as it lives: no sockets and no thread. It must outlive its clients.
class ScriptedNetwork final : public Network {
public:
    ScriptedNetwork() : previous(SetCurrent(this)) {}
    ~ScriptedNetwork() override { SetCurrent(previous); }

    std::unique_ptr<HttpClient> CreateHttpClient() override;
    std::unique_ptr<WebSocket> OpenWebSocket(WebSocketRequest request, WebSocketHandlers handlers) override;

    /// The latest; they throw when there has been none.
    ScriptedTransfer& LastTransfer() const { return *transfers.at(transfers.size() - 1); }
    ScriptedSocket& LastSocket() const { return *sockets.at(sockets.size() - 1); }

    /// All so far, oldest first.
    std::vector<std::shared_ptr<ScriptedTransfer>> transfers;
    std::vector<std::shared_ptr<ScriptedSocket>> sockets;

    /// These hear each new transfer and each frame sent, and may answer at once.
    std::function<void(ScriptedTransfer&)> onRequest;
    std::function<void(ScriptedSocket&, const std::string& frame)> onFrame;

private:
    Network* previous;
};

} // namespace Engine
