/*
 * Stands in for the network with objects that the test controls. Each request or socket is shared
 * between the client and the lists of `ScriptedNetwork`, so a test can still inspect it after the
 * client has let go. The hooks run inside the client's own `Send` call.
 */
#include "tests/platform/scripted_network.h"

#include "runtime/json.h"

namespace Engine {
namespace {

class ScriptedHttpClient final : public HttpClient {
public:
    explicit ScriptedHttpClient(ScriptedNetwork& network) : network(network) {}

    std::shared_ptr<HttpTransfer> Send(HttpRequest request, Handler onEnded) override {
        auto transfer = std::make_shared<ScriptedTransfer>(std::move(request), std::move(onEnded));
        network.transfers.push_back(transfer);
        // The transfer is already listed, so `LastTransfer` finds it from in here. The function
        // may even end it before `Send` returns.
        if (network.onRequest)
            network.onRequest(*transfer);
        return transfer;
    }

    void CloseIdleConnections() override {}

private:
    ScriptedNetwork& network;
};

class ClientEnd final : public WebSocket {
public:
    ClientEnd(ScriptedNetwork& network, std::shared_ptr<ScriptedSocket> socket)
        : network(network), socket(std::move(socket)) {}
    ~ClientEnd() override { Close(); }

    void Send(std::string text) override {
        socket->sent.push_back(text);
        if (network.onFrame)
            network.onFrame(*socket, text);
    }

    // Only marks the socket. The client's `onClosed` runs when the test calls `End`.
    void Close() override { socket->isClosing = true; }

private:
    ScriptedNetwork& network;
    std::shared_ptr<ScriptedSocket> socket;
};

} // namespace

ScriptedTransfer::ScriptedTransfer(HttpRequest request, HttpClient::Handler onEnded)
    : request(std::move(request)), onEnded(std::move(onEnded)) {
    progress = HttpProgress::Waiting;
}

void ScriptedTransfer::Answer(const DictionaryRef& body, int status) {
    End({.status = status, .body = Json::Write(body)});
}

void ScriptedTransfer::End(HttpResponse response) {
    // The first caller wins, so a cancellation after an answer, or from within the handler, does
    // nothing.
    const HttpProgress reached = progress.exchange(HttpProgress::Ended);
    if (reached == HttpProgress::Ended)
        return;
    response.wasSent = reached != HttpProgress::Connecting;
    // Taking the handler out of the field frees what it holds as soon as the call is over.
    std::exchange(onEnded, nullptr)(std::move(response));
}

std::unique_ptr<HttpClient> ScriptedNetwork::CreateHttpClient() {
    return std::make_unique<ScriptedHttpClient>(*this);
}

std::unique_ptr<WebSocket> ScriptedNetwork::OpenWebSocket(WebSocketRequest request, WebSocketHandlers handlers) {
    sockets.push_back(std::make_shared<ScriptedSocket>(std::move(request), std::move(handlers)));
    return std::make_unique<ClientEnd>(*this, sockets.back());
}

} // namespace Engine
