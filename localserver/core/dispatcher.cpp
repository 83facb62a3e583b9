#include "localserver/core/dispatcher.h"

#include "localserver/accounts/accounts.h"
#include "localserver/accounts/startup_notices.h"
#include "localserver/accounts/tokens.h"
#include "localserver/core/answered_calls.h"
#include "localserver/core/frames.h"
#include "runtime/console.h"
#include "runtime/format.h"
#include "runtime/json.h"
#include "runtime/text.h"

#include <algorithm>

namespace LocalServer {
namespace {

constexpr int invalidPayloadCloseCode = 1007;
constexpr size_t longestSubscription = 10'000;
constexpr double secondsAfterFailedSave = 5;
constexpr size_t mostSocketsOfPlayer = 8;
/// If a push was sent less than this many seconds ago, the client may not have received it yet.
constexpr double secondsOnTheWay = 0.5;
/// A player who has done nothing for this long counts as away.
constexpr int64_t secondsOfAttention = 600;

bool IsHandshake(const Request& request) {
    return request.overSocket && request.method == "GET" && request.path == Request::handshake;
}

bool IsAboutSubscription(const Request& request) {
    return request.overSocket && (request.method == "SUBSCRIBE" || request.method == "UNSUBSCRIBE");
}

/// Whether this request counts as a deed of the player. Polls, reports and calls with "/get_" in their path don't.
bool IsDeed(const Request& request) {
    constexpr const char* habits[] = {"/poll", "/nonessential/", "/metrics/", "/get_"};
    return request.method == "POST" &&
           std::ranges::none_of(habits, [&](const char* habit) { return Contains(request.path, habit); });
}

} // namespace

Dispatcher::Dispatcher(const std::filesystem::path& saveFile, bool recordsRequests, bool isQuiet)
    : state(saveFile, game, isQuiet), recordsRequests(recordsRequests) {
    state.connectedUsers = [this] {
        std::set<int> users;
        for (const auto& [id, client] : clients) {
            if (client.userId)
                users.insert(*client.userId);
        }
        return users;
    };
    state.playingUsers = [this] {
        std::set<int> users = state.ConnectedUsers();
        std::erase_if(users, [&](int userId) {
            const auto latest = latestDeeds.find(userId);
            return latest == latestDeeds.end() || state.Now() >= latest->second + secondsOfAttention;
        });
        return users;
    };
    state.Transact([&] {
        if (!state.Global().Contains("client_secret")) {
            Accounts(state).MakeClientSecret();
            state.Global()["save_name"] = "local-" + NewToken().substr(0, 8);
            game.CreateWorld(state);
        }
        if (state.GetLoss() != Database::Loss::None)
            NoteLoss(state);
        game.ScheduleRecurringEvents(state);
    });
    game.BringUpToDate(state);
    RunDueEvents();
}

void Dispatcher::OnRequest(Request request, std::shared_ptr<Responder> responder) {
    if (recordsRequests)
        requests.push_back(request);
    const std::optional<Fault> fault = TakeFault(request);
    if (!fault)
        return Serve(request, [&](const Reply& reply) { responder->Respond(reply); });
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
    std::optional<int> userId;
    state.Transact([&] { userId = UserWith(handshake.accessToken); });
    clients[handshake.connectionId] = {
        .socket = std::move(socket), .userId = userId, .accessToken = handshake.accessToken};
    if (!userId)
        return;
    // Cuts the connections of the player's oldest sockets if there are too many. Each of them may have a long queue of
    // messages that nobody reads.
    const std::vector<std::shared_ptr<Socket>> own = SocketsOf({.userId = userId});
    for (size_t i = mostSocketsOfPlayer; i < own.size(); ++i)
        own[i - mostSocketsOfPlayer]->Drop();
    PushAgain(*userId);
}

void Dispatcher::PushAgain(int userId) {
    const ValueDictionary members;
    state.Transact([&] {
        for (const std::string& key : pushedMembers[userId]) {
            if (const Member* member = game.FindPlayerMember(key))
                members[key] = member->complete(state, Player(state, userId).Saved().Get(key));
        }
    });
    if (!members.IsEmpty())
        Push(members, {.userId = userId});
    pushedMembers.erase(userId);
}

void Dispatcher::OnFrame(int connectionId, std::string text) {
    const auto client = clients.find(connectionId);
    // Ignores the message if the connection to the client was already closed.
    if (client == clients.end())
        return;
    const std::shared_ptr<Socket> socket = client->second.socket;
    std::optional<RequestFrame> frame = ReadRequestFrame(std::move(text), connectionId, socket);
    if (!frame)
        return socket->Close(invalidPayloadCloseCode, "Not a request frame");
    frame->request.accessToken = client->second.accessToken;
    OnRequest(std::move(frame->request), std::move(frame->responder));
}

void Dispatcher::Serve(const Request& request, const std::function<void(const Reply&)>& respond) {
    Reply reply;
    bool endsSessions = false;
    try {
        std::optional<int> caller;
        state.Transact([&] { caller = UserWith(request.accessToken); });
        RunDueEvents();
        if (caller && IsDeed(request))
            latestDeeds[*caller] = state.CurrentTime();
        state.Transact([&] {
            Call call(request, state, caller);
            reply = Answer(call);
            endsSessions = call.endsSessions;
        });
    } catch (const Refusal& refusal) {
        reply = Reply::Failure(refusal.status, refusal.what(), refusal.members);
    } catch (const std::exception& error) {
        Console::LogError(Format("The local server failed to serve {0}: {1}", request.path, error));
        reply = Reply::Failure(500, error.what());
    }
    respond(reply);
    SendPushes();
    if (endsSessions)
        DropEndedSessions();
}

Reply Dispatcher::Answer(Call& call) {
    if (IsHandshake(call.request)) {
        call.RequireLogin();
        return {.status = switchingProtocols};
    }
    if (IsAboutSubscription(call.request)) {
        ChangeSubscription(call);
    } else if (!AnswerAgain(call)) {
        game.Serve(call);
        game.React(call);
    }
    DeliverChanges(call);
    if (state.HasChanges())
        KeepAnswer(call);
    if (call.answer.Contains("game_state"))
        pushedMembers.erase(call.UserId());
    call.answer["server_time"] = state.Now();
    return {200, Json::Write(call.answer)};
}

void Dispatcher::DeliverChanges(Call& call) {
    HashSet<std::string> answered;
    for (const auto& [audience, members] : state.TakeChanges()) {
        if (!audience.userId || audience.userId != call.LoggedInUser()) {
            state.Push(audience, members);
            continue;
        }
        // Adds nothing to the answer to a login, because it already contains the whole state.
        if (call.answer.Contains("game_state"))
            continue;
        // An answer can contain each member only once. If the changes of another document have already added one of
        // these members to the answer, this document's changes are pushed instead.
        const std::vector<std::string> keys = members.Keys();
        if (std::ranges::any_of(keys, [&](const std::string& key) { return answered.Contains(key); })) {
            state.Push(audience, members);
            continue;
        }
        for (const std::string& key : keys) {
            answered.Add(key);
            if (!call.answer.Contains(key))
                call.answer.Set(key, members.At(key));
        }
        // If another push was sent just now, it may reach the client after this answer, and replace the changes with
        // older values. So the changes are also pushed. Pushes arrive in order, so the client ends up with the new
        // values.
        const Stopwatch& sincePush = sinceLatestPush[call.UserId()];
        if (sincePush.IsRunning() && sincePush.Elapsed().TotalSeconds() < secondsOnTheWay)
            state.Push(audience, members);
    }
}

void Dispatcher::SendPushes() {
    for (const auto& [audience, payload] : state.TakePushes())
        Push(payload, audience);
}

void Dispatcher::Act(const std::function<void(State&)>& action, std::optional<int64_t> moment) {
    state.Transact(
        [&] {
            action(state);
            for (const auto& [audience, members] : state.TakeChanges())
                state.Push(audience, members);
        },
        moment);
    SendPushes();
}

void Dispatcher::RunDueEvents() {
    if (sinceSaveFailed.IsRunning() && sinceSaveFailed.Elapsed().TotalSeconds() < secondsAfterFailedSave)
        return;
    try {
        BridgeLeap();
        while (const std::optional<State::Event> event = state.NextDueEvent())
            RunEvent(*event);
        sinceSaveFailed.Reset();
    } catch (const IoError& error) {
        if (!sinceSaveFailed.IsRunning())
            Console::LogError(Format("No event happens until the save can be written again: {0}", error));
        sinceSaveFailed.Restart();
    }
}

void Dispatcher::BridgeLeap() {
    state.CurrentTime();
    const int64_t seconds = state.TakeLeap();
    if (seconds == 0)
        return;
    for (const std::string& id : state.Ids("players")) {
        try {
            Act([&](State&) { game.BridgeLeap({state, std::stoi(id)}, seconds); });
        } catch (const SaveOutOfReachError&) {
            throw;
        } catch (const std::exception& error) {
            Console::LogError(Format("Player {0} is not told that time has leapt: {1}", id, error));
        }
    }
}

void Dispatcher::RunEvent(const State::Event& event) {
    const auto drop = [&] { state.Transact([&] { TakeOffQueue(event); }, event.due); };
    try {
        Act(
            [&](State&) {
                TakeOffQueue(event);
                game.RunEvent(state, event.kind, event.arguments);
            },
            event.due);
    } catch (const SaveOutOfReachError&) {
        // Keeps the event in the queue, because it hasn't caused this error: the save can't be read or written at the
        // moment.
        throw;
    } catch (const Refusal& refusal) {
        Console::Log(Format("The event {0} was refused: {1}", event.kind, refusal));
        drop();
    } catch (const std::exception& error) {
        Console::LogError(Format("The event {0} failed and is dropped: {1}", event.kind, error));
        drop();
    }
}

void Dispatcher::TakeOffQueue(const State::Event& event) {
    state.RemoveEvent(event);
    game.Repeat(state, event.kind);
}

void Dispatcher::AdvanceClock(int64_t seconds) {
    state.AdvanceClock(seconds);
    RunDueEvents();
}

void Dispatcher::ChangeSubscription(Call& call) {
    const Request& request = call.request;
    call.RequireLogin();
    if (!game.HasChannel(request.path))
        throw Refusal(
            Format("Something went wrong in the game. Please restart it and try again. (Error: unknown channel {0})",
                   request.path),
            404);
    if (request.body.size() > longestSubscription)
        throw Refusal("Something went wrong in the game. Please restart it and try again. (Error: request too long)");
    const auto client = clients.find(request.connectionId);
    if (client == clients.end())
        throw Refusal("The connection to the server was closed. Please try again.");
    Subscriptions& subscriptions = client->second.subscriptions;
    if (request.method == "SUBSCRIBE")
        subscriptions.Add(request.path, request.parameters);
    else
        subscriptions.Remove(request.path, request.parameters);
    call.answer["success"] = true;
}

std::optional<int> Dispatcher::UserWith(const std::string& accessToken) {
    return Accounts(state).UserWithAccessToken(accessToken);
}

void Dispatcher::DropEndedSessions() {
    state.Transact([&] {
        std::erase_if(clients, [&](const auto& entry) {
            const Client& client = entry.second;
            const bool hasEnded = UserWith(client.accessToken) != client.userId;
            if (hasEnded)
                client.socket->Drop();
            return hasEnded;
        });
    });
}

std::vector<std::shared_ptr<Socket>> Dispatcher::SocketsOf(const Audience& audience) const {
    const std::string channel = WithoutLeadingSlash(audience.channel);
    std::vector<std::shared_ptr<Socket>> sockets;
    for (const auto& [id, client] : clients) {
        if ((!audience.userId || audience.userId == client.userId) &&
            (!audience.exceptUserId || audience.exceptUserId != client.userId) &&
            (channel.empty() || client.subscriptions.Includes(channel, audience.where)))
            sockets.push_back(client.socket);
    }
    return sockets;
}

void Dispatcher::Push(const ValueDictionary& payload, const Audience& audience) {
    payload["server_time"] = state.CurrentTime();
    for (const auto& socket : SocketsOf(audience))
        socket->Send(PushFrame(payload));
    if (!audience.userId)
        return;
    sinceLatestPush[*audience.userId].Restart();
    pushedMembers[*audience.userId].AddAll(payload.Keys());
}

void Dispatcher::Inject(std::string path, Fault fault, int times) {
    faults.push_back({std::move(path), std::move(fault), times});
}

std::optional<Fault> Dispatcher::TakeFault(const Request& request) {
    const auto laid = std::ranges::find(faults, request.path, &LaidFault::path);
    if (laid == faults.end())
        return chooseFault ? chooseFault(request) : std::nullopt;
    const Fault fault = laid->fault;
    if (--laid->timesLeft <= 0)
        faults.erase(laid);
    return fault;
}

void Dispatcher::ReleaseDelayed() {
    for (const Delayed& waiting : std::exchange(delayed, {}))
        Serve(waiting.request, [&](const Reply& reply) { waiting.responder->Respond(reply); });
}

} // namespace LocalServer
