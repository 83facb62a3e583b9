#pragma once

#include "localserver/core/fault.h"
#include "localserver/core/game.h"
#include "localserver/wire/peers.h"
#include "runtime/clock.h"

#include <map>
#include <queue>

namespace LocalServer {

/// Passes each request from the network to its handler, and runs the events that are due. Once the server has started,
/// all functions run on the listener's thread. `Server` explains the functions for tests.
class Dispatcher final : public PeerHandler {
public:
    Dispatcher(const std::filesystem::path& saveFile, bool recordsRequests, bool isQuiet);

    void OnRequest(Request request, std::shared_ptr<Responder> responder) override;
    void OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) override;
    void OnFrame(int connectionId, std::string frame) override;
    void OnSocketClosed(int connectionId) override { clients.erase(connectionId); }
    void OnTick() override { RunDueEvents(); }

    /// Serves a request, passes the answer to `respond`, and then sends the pushes that the request has caused.
    void Serve(const Request& request, const std::function<void(const Reply&)>& respond);
    void RunDueEvents();
    /// Runs an action that isn't a call by a client, and pushes its changes. `scheduledTime` has the same meaning as in
    /// `State::Transact`.
    void RunAction(const std::function<void(State&)>& action, std::optional<int64_t> scheduledTime = {});

    std::vector<std::shared_ptr<Socket>> SocketsOf(const Audience& audience) const;
    void Push(const DictionaryRef& payload, const Audience& audience);
    void AdvanceClock(int64_t seconds);

    void Inject(std::string path, Fault fault, int times);
    void Disturb(FaultChoice choice) { chooseFault = std::move(choice); }
    void ClearFaults() {
        faults.clear();
        chooseFault = nullptr;
    }
    void ReleaseDelayed();
    const std::vector<Request>& Requests() const { return requests; }

    Game game;

private:
    struct Client {
        std::shared_ptr<Socket> socket;
        std::optional<int> userId;
        std::string accessToken;
        Subscriptions subscriptions;
    };

    struct InjectedFault {
        std::string path;
        Fault fault;
        int timesLeft;
    };

    struct Delayed {
        Request request;
        std::shared_ptr<Responder> responder;
    };

    std::optional<Fault> TakeInjectedFault(const Request& request);
    std::optional<int> UserWithToken(const std::string& accessToken);
    /// Cuts the sockets whose access token is no longer valid.
    void DropEndedSessions();
    Reply Answer(Call& call);
    /// Delivers the changes that the call has caused, in the answer or by pushes.
    void DeliverChanges(Call& call);
    bool MayPushBeOnItsWay(int userId) const;
    void SendPushes();
    /// Runs the steps of `Game::OnTimeJump` if there was a time jump; see `State::TakeTimeJump`. This must happen
    /// before the events that became due during the jump.
    void HandleTimeJump();
    void RunEvent(const State::Event& event);
    /// Removes the event from the schedule. If it is a recurring event, schedules its next time.
    void RemoveAndScheduleRepetition(const State::Event& event);
    void ChangeSubscription(Call& call);
    /// Pushes the current values of the members in `possiblyLostMembers` that `Game::FindPlayerMember` finds. This is
    /// done when the player opens a socket.
    void RepeatLostPushes(int userId);

    State state;
    bool recordsRequests;
    std::vector<Request> requests;
    std::map<int, Client> clients;
    /// When each player last made a call that counts as a deed, in Unix seconds; see `IsDeed`.
    std::map<int, int64_t> latestDeedTimes;
    /// For each player, the keys of the members that were pushed only to them since they last opened a socket or
    /// received their whole state. Some of these pushes may have been lost, for example because the player had no open
    /// socket.
    std::map<int, HashSet<std::string>> possiblyLostMembers;
    std::map<int, Stopwatch> sinceLatestPush;
    std::vector<InjectedFault> faults;
    FaultChoice chooseFault;
    std::vector<Delayed> delayed;
    /// The players for whom `HandleTimeJump` must still run the steps, and the seconds of the jump. They only wait here
    /// while the save can't be written.
    std::queue<std::pair<int, int64_t>> timeJumpsToHandle;
    /// This stopwatch runs only while events can't be saved, and measures the time since the last attempt to save them.
    Stopwatch sinceSaveFailed;
};

} // namespace LocalServer
