#pragma once

#include "localserver/fault.h"
#include "localserver/routes.h"
#include "localserver/wire/peers.h"

#include <map>

namespace LocalServer {

/// Takes each request from the network to its handler, or to the fault that a test has laid for it.
/// Lives on the listener's thread; `Server` documents the controls.
class Dispatcher final : public PeerHandler {
public:
    Dispatcher(const std::filesystem::path& stateFile, bool recordsRequests);

    void OnRequest(Request request, std::shared_ptr<Responder> responder) override;
    void OnSocketOpened(const Request& handshake, std::shared_ptr<Socket> socket) override;
    void OnFrame(int connectionId, std::string frame) override;
    void OnSocketClosed(int connectionId) override { clients.erase(connectionId); }

    /// Serves a request and sends the pushes that it causes after `respond` has had the answer.
    void Serve(const Request& request, const std::function<void(const Reply&)>& respond);

    std::vector<std::shared_ptr<Socket>> SocketsOf(const Audience& audience) const;
    void Push(const ValueDictionary& payload, const Audience& audience) const;

    void Inject(std::string path, Fault fault, int times);
    void ClearFaults() { faults.clear(); }
    void ReleaseDelayed();
    const std::vector<Request>& Requests() const { return requests; }

    State state;
    Routes routes;

private:
    struct Client {
        std::shared_ptr<Socket> socket;
        std::optional<int> userId;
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

    std::optional<Fault> TakeFault(const std::string& path);
    std::optional<int> Identify(const Request& request);
    Reply Answer(Call& call);
    void ChangeSubscription(Call& call);

    bool recordsRequests;
    std::vector<Request> requests;
    std::map<int, Client> clients;
    std::vector<LaidFault> faults;
    std::vector<Delayed> delayed;
};

} // namespace LocalServer
