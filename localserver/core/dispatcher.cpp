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
constexpr size_t maxSubscriptionSize = 10'000;
constexpr double secondsBetweenSaveAttempts = 5;
constexpr size_t maxSocketsOfPlayer = 8;
/// If a push was sent less than this many seconds ago, the client may not have received it yet.
constexpr double maxSecondsOfDelivery = 0.5;
/// A player who has done nothing for this long counts as away.
constexpr int64_t secondsUntilAway = 600;

bool IsHandshake(const Request& request) {
    return request.overSocket && request.method == "GET" && request.path == Request::handshake;
}

bool IsAboutSubscription(const Request& request) {
    return request.overSocket && (request.method == "SUBSCRIBE" || request.method == "UNSUBSCRIBE");
}

/// Whether this request counts as a deed of the player. Polls, reports and calls with "/get_" in their path don't.
bool IsDeed(const Request& request) {
    constexpr const char* pathsWithoutDeeds[] = {"/poll", "/nonessential/", "/metrics/", "/get_"};
    return request.method == "POST" &&
           std::ranges::none_of(pathsWithoutDeeds, [&](const char* part) { return Contains(request.path, part); });
}

/// Adds a document's changed members to the answer, except those that it already contains. Adds all keys of `members`
/// to `keysOfDocuments`. If one of them is already there, returns false and adds nothing: an answer can contain each
/// member only once.
bool AddToAnswer(const DictionaryRef& answer, const DictionaryRef& members, HashSet<std::string>& keysOfDocuments) {
    const std::vector<std::string> keys = members.Keys();
    if (std::ranges::any_of(keys, [&](const std::string& key) { return keysOfDocuments.Contains(key); }))
        return false;
    for (const std::string& key : keys) {
        keysOfDocuments.Add(key);
        // If the handler has answered with this member itself, it has chosen what the client needs.
        if (!answer.Contains(key))
            answer.Set(key, members.At(key));
    }
    return true;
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
        const auto isAway = [&](int userId) {
            const auto latestDeed = latestDeedTimes.find(userId);
            return latestDeed == latestDeedTimes.end() || state.Now() >= latestDeed->second + secondsUntilAway;
        };
        std::erase_if(users, isAway);
        return users;
    };
    state.Transact([&] {
        const bool isNewSave = !state.Global().Contains("client_secret");
        if (isNewSave) {
            Accounts(state).MakeClientSecret();
            // The clients' configuration contains this name; see `Server::WriteClientConfiguration`.
            state.Global()["save_name"] = "local-" + NewToken().substr(0, 8);
            game.CreateWorld(state);
        }
        if (state.GetLoss() != Database::Loss::None)
            NotifyOfLostData(state);
        game.ScheduleRecurringEvents(state);
    });
    game.RunStartSteps(state); // Each step begins its own transactions.
    RunDueEvents();
}

void Dispatcher::OnRequest(Request request, std::shared_ptr<Responder> responder) {
    if (recordsRequests)
        requests.push_back(request);
    // Tests can disturb a request; see `Fault`.
    const std::optional<Fault> fault = TakeInjectedFault(request);
    if (!fault)
        return Serve(request, [&](const Reply& reply) { responder->Respond(reply); });
    switch (fault->kind) {
    case Fault::Kind::Delay: return delayed.push_back({std::move(request), std::move(responder)});
    case Fault::Kind::Drop: return responder->Drop();
    case Fault::Kind::DropInBody: return Serve(request, [&](const Reply& reply) { responder->RespondInPart(reply); });
    case Fault::Kind::CloseAfterAnswer:
        return Serve(request, [&](const Reply& reply) { responder->RespondAndClose(reply); });
    case Fault::Kind::FixedReply: return responder->Respond(fault->reply);
    }
}

void Dispatcher::OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) {
    std::optional<int> userId;
    // Documents can only be loaded in a transaction.
    state.Transact([&] { userId = UserWithToken(handshake.accessToken); });
    clients[handshake.connectionId] = {
        .socket = std::move(socket), .userId = userId, .accessToken = handshake.accessToken};
    if (!userId)
        return;
    // Cuts the connections of the player's oldest sockets if there are too many. Each of them may have a long queue of
    // messages that nobody reads.
    const std::vector<std::shared_ptr<Socket>> oldestFirst = SocketsOf({.userId = userId});
    for (size_t i = 0; i + maxSocketsOfPlayer < oldestFirst.size(); ++i)
        oldestFirst[i]->Drop();
    RepeatLostPushes(*userId);
}

void Dispatcher::RepeatLostPushes(int userId) {
    const DictionaryRef members;
    // Documents can only be loaded in a transaction.
    state.Transact([&] {
        for (const std::string& key : possiblyLostMembers[userId]) {
            if (const Member* member = game.FindPlayerMember(key))
                members[key] = member->forClients(state, Player(state, userId).Saved().Get(key));
        }
    });
    if (!members.IsEmpty())
        Push(members, {.userId = userId});
    // This comes last because `Push` adds the members again.
    possiblyLostMembers.erase(userId);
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
    bool invalidatesTokens = false;
    try {
        std::optional<int> caller;
        // Documents can only be loaded in a transaction, and each event below has its own.
        state.Transact([&] { caller = UserWithToken(request.accessToken); });
        RunDueEvents();
        if (caller && IsDeed(request))
            latestDeedTimes[*caller] = state.ReadClock(); // `Now` may still be the time of an earlier event.
        state.Transact([&] {
            Call call(request, state, caller);
            reply = Answer(call);
            invalidatesTokens = call.invalidatesTokens;
        });
    } catch (const Refusal& refusal) {
        reply = Reply::Failure(refusal.status, refusal.what(), refusal.members);
    } catch (const std::exception& error) {
        Console::LogError(Format("The local server failed to serve {0}: {1}", request.path, error));
        reply = Reply::Failure(500, error.what());
    }
    respond(reply);
    SendPushes();
    if (invalidatesTokens)
        DropEndedSessions();
}

Reply Dispatcher::Answer(Call& call) {
    if (IsHandshake(call.request)) {
        call.RequireLogin();
        return {.status = switchingProtocols};
    }
    if (IsAboutSubscription(call.request)) {
        ChangeSubscription(call);
    } else if (!AnswerIfRepeated(call)) {
        game.Serve(call);
        game.RunReactions(call);
    }
    DeliverChanges(call);
    // A call that has changed nothing can simply be served again.
    if (state.HasUnsavedChanges())
        KeepAnswerForRepetition(call);
    // With the game state, the client no longer needs the earlier pushes.
    if (call.answer.Contains("game_state"))
        possiblyLostMembers.erase(call.UserId());
    call.answer["server_time"] = state.Now();
    return {200, Json::Write(call.answer)};
}

void Dispatcher::DeliverChanges(Call& call) {
    const bool hasGameState = call.answer.Contains("game_state");
    HashSet<std::string> keysOfDocuments;
    for (const auto& [audience, members] : state.PrepareChangesForClients()) {
        const bool isForCaller = audience.userId && audience.userId == call.LoggedInUser();
        if (isForCaller && hasGameState)
            continue;
        const bool isAnswered = isForCaller && AddToAnswer(call.answer, members, keysOfDocuments);
        // If an earlier push reaches the caller after this answer, it can replace the changes with older values. So
        // they are pushed as well: pushes arrive in order, and the client ends up with the new values.
        if (!isAnswered || MayPushBeOnItsWay(call.UserId()))
            state.Push(audience, members);
    }
}

bool Dispatcher::MayPushBeOnItsWay(int userId) const {
    const auto stopwatch = sinceLatestPush.find(userId);
    return stopwatch != sinceLatestPush.end() && stopwatch->second.Elapsed().TotalSeconds() < maxSecondsOfDelivery;
}

void Dispatcher::SendPushes() {
    for (const auto& [audience, payload] : state.TakePushes())
        Push(payload, audience);
}

void Dispatcher::RunAction(const std::function<void(State&)>& action, std::optional<int64_t> scheduledTime) {
    state.Transact(
        [&] {
            action(state);
            for (const auto& [audience, members] : state.PrepareChangesForClients())
                state.Push(audience, members);
        },
        scheduledTime);
    SendPushes();
}

void Dispatcher::RunDueEvents() {
    const bool hasJustFailed =
        sinceSaveFailed.IsRunning() && sinceSaveFailed.Elapsed().TotalSeconds() < secondsBetweenSaveAttempts;
    if (hasJustFailed)
        return;
    try {
        // Comes first, since it can postpone events that became due during the jump.
        HandleTimeJump();
        while (const std::optional<State::Event> event = state.NextDueEvent())
            RunEvent(*event);
        sinceSaveFailed.Reset();
    } catch (const IoError& error) {
        if (!sinceSaveFailed.IsRunning())
            Console::LogError(Format("No event happens until the save can be written again: {0}", error));
        sinceSaveFailed.Restart();
    }
}

void Dispatcher::HandleTimeJump() {
    state.ReadClock(); // Detects a jump.
    if (const int64_t seconds = state.TakeTimeJump(); seconds != 0) {
        for (const std::string& id : state.Ids("players"))
            timeJumpsToHandle.push({std::stoi(id), seconds});
    }
    for (; !timeJumpsToHandle.empty(); timeJumpsToHandle.pop()) {
        const auto& [userId, seconds] = timeJumpsToHandle.front();
        try {
            RunAction([&](State&) { game.RunTimeJumpSteps({state, userId}, seconds); });
        } catch (const DatabaseUnavailableError&) {
            throw;
        } catch (const std::exception& error) {
            Console::LogError(Format("Player {0} is not told that time has jumped: {1}", userId, error));
        }
    }
}

void Dispatcher::RunEvent(const State::Event& event) {
    const auto dropEvent = [&] {
        state.Transact([&] { RemoveAndScheduleRepetition(event); }, /*scheduledTime=*/event.due);
    };
    try {
        RunAction(
            [&](State&) {
                RemoveAndScheduleRepetition(event);
                game.RunEvent(state, event.kind, event.arguments);
            },
            /*scheduledTime=*/event.due);
    } catch (const DatabaseUnavailableError&) {
        // `RunAction` has undone the removal of the event, so it runs again later. The event hasn't caused this error:
        // the save can't be read or written at the moment.
        throw;
    } catch (const Refusal& refusal) {
        Console::Log(Format("The event {0} was refused: {1}", event.kind, refusal));
        dropEvent();
    } catch (const std::exception& error) {
        Console::LogError(Format("The event {0} failed and is dropped: {1}", event.kind, error));
        dropEvent();
    }
}

void Dispatcher::RemoveAndScheduleRepetition(const State::Event& event) {
    state.RemoveEvent(event);
    game.ScheduleRepetition(state, event.kind);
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
    if (request.body.size() > maxSubscriptionSize)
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

std::optional<int> Dispatcher::UserWithToken(const std::string& accessToken) {
    return Accounts(state).UserWithAccessToken(accessToken);
}

void Dispatcher::DropEndedSessions() {
    // This changes no documents, but they can only be loaded in a transaction.
    state.Transact([&] {
        std::erase_if(clients, [&](const auto& entry) {
            const Client& client = entry.second;
            const bool hasEnded = UserWithToken(client.accessToken) != client.userId;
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
        const bool isRightUser = (!audience.userId || audience.userId == client.userId) &&
                                 (!audience.exceptUserId || audience.exceptUserId != client.userId);
        if (isRightUser &&
            (channel.empty() || client.subscriptions.Includes(channel, /*requiredMembers=*/audience.where)))
            sockets.push_back(client.socket);
    }
    return sockets;
}

void Dispatcher::Push(const DictionaryRef& payload, const Audience& audience) {
    payload["server_time"] = state.ReadClock();
    for (const auto& socket : SocketsOf(audience))
        socket->Send(PushFrame(payload));
    // Only a push to a single player can be repeated if it gets lost.
    if (!audience.userId)
        return;
    // With this time, `MayPushBeOnItsWay` decides whether the push may still arrive after a later answer.
    sinceLatestPush[*audience.userId].Restart();
    possiblyLostMembers[*audience.userId].AddAll(payload.Keys());
}

void Dispatcher::Inject(std::string path, Fault fault, int times) {
    faults.push_back({std::move(path), std::move(fault), times});
}

std::optional<Fault> Dispatcher::TakeInjectedFault(const Request& request) {
    const auto injected = std::ranges::find(faults, request.path, &InjectedFault::path);
    if (injected == faults.end())
        return chooseFault ? chooseFault(request) : std::nullopt;
    const Fault fault = injected->fault;
    if (--injected->timesLeft <= 0)
        faults.erase(injected);
    return fault;
}

void Dispatcher::ReleaseDelayed() {
    const std::vector<Delayed> released = std::exchange(delayed, {});
    for (const Delayed& waiting : released)
        Serve(waiting.request, [&](const Reply& reply) { waiting.responder->Respond(reply); });
}

} // namespace LocalServer
