/*
 * Plain requests and socket frames meet in `OnRequest`, which applies a laid fault or passes the
 * request on to be served. Serving runs the handler in a transaction on the state, then answers,
 * and then sends the pushes that the handler has collected. Open sockets are kept by connection id
 * with their user and subscriptions, so a socket must be announced through `OnSocketOpened` before
 * its first frame arrives.
 */
#include "localserver/dispatcher.h"

#include "localserver/accounts.h"
#include "localserver/features/features.h"
#include "localserver/frames.h"
#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/json.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int invalidPayloadCloseCode = 1007;

bool IsHandshake(const Request& request) {
    return request.overSocket && request.method == "GET" && request.path == Request::handshake;
}

bool IsAboutSubscription(const Request& request) {
    return request.overSocket && (request.method == "SUBSCRIBE" || request.method == "UNSUBSCRIBE");
}

} // namespace

Dispatcher::Dispatcher(const std::filesystem::path& stateFile, bool recordsRequests)
    : state(stateFile), recordsRequests(recordsRequests) {
    AddAllFeatures(routes);
}

void Dispatcher::OnRequest(Request request, std::shared_ptr<Responder> responder) {
    // Recorded before a fault is taken, so dropped and delayed requests are in the list as well.
    if (recordsRequests)
        requests.push_back(request);
    const std::optional<Fault> fault = TakeFault(request.path);
    if (!fault)
        return Serve(request, [&](const Reply& reply) { responder->Respond(reply); });
    // `Drop` and `Reply` never reach the handler, so the state stays as it was. `DropInBody` and
    // `CloseAfterAnswer` serve the request in full: its changes are kept even though the client
    // gets only part of the answer or loses the connection.
    switch (fault->kind) {
    case Fault::Kind::Delay: return delayed.push_back({std::move(request), std::move(responder)});
    case Fault::Kind::Drop: return responder->Drop();
    case Fault::Kind::DropInBody: return Serve(request, [&](const Reply& reply) { responder->RespondInPart(reply); });
    case Fault::Kind::CloseAfterAnswer:
        return Serve(request, [&](const Reply& reply) { responder->RespondAndClose(reply); });
    case Fault::Kind::Reply: return responder->Respond(fault->reply);
    }
}

void Dispatcher::OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) {
    // The connection isn't in `clients` yet, so the handshake's own header decides who the user
    // is. Later requests on this socket reuse the result.
    const std::optional<int> userId = Identify(handshake);
    clients[handshake.connectionId] = {.socket = std::move(socket), .userId = userId};
}

void Dispatcher::OnFrame(int connectionId, std::string text) {
    const std::shared_ptr<Socket> socket = clients.at(connectionId).socket;
    if (std::optional<RequestFrame> frame = ReadRequestFrame(std::move(text), connectionId, socket))
        OnRequest(std::move(frame->request), std::move(frame->responder));
    else
        socket->Close(invalidPayloadCloseCode, "Not a request frame");
}

void Dispatcher::Serve(const Request& request, const std::function<void(const Reply&)>& respond) {
    Call call(request, state, routes, Identify(request));
    Reply reply;
    try {
        // A refusal or another exception leaves the transaction before it is complete, which
        // undoes the handler's changes. The answer is sent only afterwards, so a client never
        // hears of a success that wasn't kept.
        state.Transact([&] { reply = Answer(call); });
    } catch (const Refusal& refusal) {
        return respond(Reply::Failure(refusal.status, refusal.what()));
    } catch (const std::exception& error) {
        Console::LogError(Format("The local server failed to serve {0}: {1}", request.path, error));
        return respond(Reply::Failure(500, error.what()));
    }
    // Failures have returned above, so only a successful call sends pushes, and the caller gets
    // its answer before them.
    respond(reply);
    for (const auto& [audience, payload] : call.Pushes())
        Push(payload, audience);
}

Reply Dispatcher::Answer(Call& call) {
    if (IsHandshake(call.request)) {
        call.RequireLogin();
        return {.status = switchingProtocols};
    }
    if (IsAboutSubscription(call.request))
        ChangeSubscription(call);
    else
        routes.Serve(call);
    call.answer["server_time"] = state.Now();
    return {200, Json::Write(call.answer)};
}

void Dispatcher::ChangeSubscription(Call& call) {
    const Request& request = call.request;
    call.RequireLogin();
    if (!routes.HasChannel(request.path))
        throw Refusal(Format("The local server has no channel {0}", request.path), 404);
    // Subscriptions belong to the connection and not to the saved state, so they end when the
    // socket closes.
    Subscriptions& subscriptions = clients.at(request.connectionId).subscriptions;
    if (request.method == "SUBSCRIBE")
        subscriptions.Add(request.path, request.parameters);
    else
        subscriptions.Remove(request.path, request.parameters);
    call.answer["success"] = true;
}

std::optional<int> Dispatcher::Identify(const Request& request) {
    // An open socket keeps the user of its handshake. Its later frames need no header, and their
    // token isn't checked again.
    if (const auto client = clients.find(request.connectionId); client != clients.end())
        return client->second.userId;
    const std::string_view scheme = request.overSocket ? "MAC id=" : "Bearer id=";
    const std::string authorization = request.Header("Authorization").value_or("");
    if (!authorization.starts_with(scheme))
        return std::nullopt;
    return Accounts(state).UserWithAccessToken(authorization.substr(scheme.size()));
}

std::vector<std::shared_ptr<Socket>> Dispatcher::SocketsOf(const Audience& audience) const {
    const std::string channel = WithoutLeadingSlash(audience.channel);
    std::vector<std::shared_ptr<Socket>> sockets;
    for (const auto& [id, client] : clients) {
        // Without a user id, the audience is all users; without a channel, subscriptions don't
        // matter. For example, user 7 and no channel selects each open socket of user 7.
        if ((!audience.userId || audience.userId == client.userId) &&
            (channel.empty() || client.subscriptions.Includes(channel, audience.where)))
            sockets.push_back(client.socket);
    }
    return sockets;
}

void Dispatcher::Push(const ValueDictionary& payload, const Audience& audience) const {
    for (const auto& socket : SocketsOf(audience))
        socket->Send(PushFrame(payload));
}

void Dispatcher::Inject(std::string path, Fault fault, int times) {
    faults.push_back({std::move(path), std::move(fault), times});
}

std::optional<Fault> Dispatcher::TakeFault(const std::string& path) {
    // Faults for the same path are used up in the order in which they were laid. After a `Drop`
    // for 2 times and a `Reply` for 1, two requests are dropped, the third gets the reply, and the
    // fourth is served normally.
    const auto laid = std::ranges::find(faults, path, &LaidFault::path);
    if (laid == faults.end())
        return std::nullopt;
    // This must be a copy, since `erase` below destroys the entry.
    const Fault fault = laid->fault;
    if (--laid->timesLeft <= 0)
        faults.erase(laid);
    return fault;
}

void Dispatcher::ReleaseDelayed() {
    // Calls `Serve` and not `OnRequest`, so the requests meet no further fault and aren't recorded
    // twice. They run in order of arrival, on the state as it is now.
    for (const Delayed& waiting : std::exchange(delayed, {}))
        Serve(waiting.request, [&](const Reply& reply) { waiting.responder->Respond(reply); });
}

} // namespace LocalServer
