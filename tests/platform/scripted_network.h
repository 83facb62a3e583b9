#pragma once

#include "platform/network/network.h"
#include "runtime/value.h"

namespace Engine {

/// An HTTP request that waits until the test ends it or the client cancels it. After that, ending it again has no
/// effect.
class ScriptedTransfer final : public HttpTransfer {
public:
    ScriptedTransfer(HttpRequest request, HttpClient::Handler onEnded);

    void Answer(const DictionaryRef& body = {}, int status = 200);
    void Fail(std::string error) { End({.outcome = HttpOutcome::Error, .error = std::move(error)}); }
    void End(HttpResponse response);
    void Cancel(HttpOutcome outcome) override { End({.outcome = outcome}); }

    /// Sets how far the request has got. It begins with `HttpProgress::Waiting`.
    void SetProgress(HttpProgress now) { progress = now; }

    const HttpRequest request;

private:
    HttpClient::Handler onEnded;
};

/// The server's end of a WebSocket. It opens and closes only when the test calls `Open` and `End`.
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
    /// Whether the client has closed the WebSocket or destroyed its `WebSocket` object.
    bool isClosing = false;

private:
    WebSocketHandlers handlers;
};

/// Replaces the network while this object exists. It opens no connections and starts no threads. Clients that use it
/// must be destroyed before it.
class ScriptedNetwork final : public Network {
public:
    ScriptedNetwork() : previous(SetCurrent(this)) {}
    ~ScriptedNetwork() override { SetCurrent(previous); }

    std::unique_ptr<HttpClient> CreateHttpClient() override;
    std::unique_ptr<WebSocket> OpenWebSocket(WebSocketRequest request, WebSocketHandlers handlers) override;

    /// This and `LastSocket` return the latest request and the latest socket. They throw if there is none.
    ScriptedTransfer& LastTransfer() const { return *transfers.at(transfers.size() - 1); }
    ScriptedSocket& LastSocket() const { return *sockets.at(sockets.size() - 1); }

    /// All requests and sockets so far, the oldest first.
    std::vector<std::shared_ptr<ScriptedTransfer>> transfers;
    std::vector<std::shared_ptr<ScriptedSocket>> sockets;

    /// `onRequest` is called for each new request, and `onFrame` for each frame that the client sends. These functions
    /// can answer the client themselves.
    std::function<void(ScriptedTransfer&)> onRequest;
    std::function<void(ScriptedSocket&, const std::string& frame)> onFrame;

private:
    Network* previous;
};

} // namespace Engine
