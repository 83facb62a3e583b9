#pragma once

#include "localserver/core/fault.h"
#include "localserver/core/game.h"
#include "localserver/wire/peers.h"
#include "runtime/clock.h"

#include <map>

namespace LocalServer {

/// Takes each request from the network to its handler, or to the fault that a test has laid for it, and
/// runs the events that are due. Lives on the listener's thread; `Server` documents the controls.
class Dispatcher final : public PeerHandler {
public:
    Dispatcher(const std::filesystem::path& saveFile, bool recordsRequests, bool isQuiet);

    void OnRequest(Request request, std::shared_ptr<Responder> responder) override;
    void OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) override;
    void OnFrame(int connectionId, std::string frame) override;
    void OnSocketClosed(int connectionId) override { clients.erase(connectionId); }
    void OnTick() override { RunDueEvents(); }

    /// Serves a request and sends the pushes that it causes after `respond` has had the answer.
    void Serve(const Request& request, const std::function<void(const Reply&)>& respond);
    void RunDueEvents();
    /// An action that no client has asked for, at that moment or now. What changes is pushed.
    void Act(const std::function<void(State&)>& action, std::optional<int64_t> moment = {});

    std::vector<std::shared_ptr<Socket>> SocketsOf(const Audience& audience) const;
    void Push(const ValueDictionary& payload, const Audience& audience);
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

    struct LaidFault {
        std::string path;
        Fault fault;
        int timesLeft;
    };

    struct Delayed {
        Request request;
        std::shared_ptr<Responder> responder;
    };

    std::optional<Fault> TakeFault(const Request& request);
    std::optional<int> UserWith(const std::string& accessToken);
    /// Whoever was signed out hears nothing more.
    void DropEndedSessions();
    Reply Answer(Call& call);
    /// The caller's changes go into the answer, and the others' are pushed.
    void DeliverChanges(Call& call);
    void SendPushes();
    /// Before the events that were due meanwhile.
    void BridgeLeap();
    void RunEvent(const State::Event& event);
    void TakeOffQueue(const State::Event& event);
    void ChangeSubscription(Call& call);
    /// What the player may have missed, as it is by now.
    void PushAgain(int userId);

    State state;
    bool recordsRequests;
    std::vector<Request> requests;
    std::map<int, Client> clients;
    /// When each player has last done something.
    std::map<int, int64_t> latestDeeds;
    /// What players were pushed since they last opened a socket or were sent all of their state. They may have had no
    /// socket by then, or have closed it.
    std::map<int, HashSet<std::string>> pushedMembers;
    std::map<int, Stopwatch> sinceLatestPush;
    std::vector<LaidFault> faults;
    FaultChoice chooseFault;
    std::vector<Delayed> delayed;
    /// Stands still unless the last event could not be saved.
    Stopwatch sinceSaveFailed;
};

} // namespace LocalServer
