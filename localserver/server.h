#pragma once

#include "localserver/core/fault.h"
#include "localserver/core/game.h"
#include "localserver/wire/certificate.h"
#include "runtime/folder_lock.h"
#include "runtime/time_span.h"

#include <climits>

namespace LocalServer {

class Dispatcher;
class Listener;
class Socket;

struct ServerOptions {
    /// Holds the certificate and the saved state.
    std::filesystem::path folder;
    /// 0 takes a free one.
    int port = 0;
    /// What a new certificate vouches for.
    std::vector<std::string> hostNames{"localhost", "127.0.0.1"};
    /// Keeps every request for `Server::Requests`.
    bool recordsRequests = false;
    /// For tests: nothing happens that neither a player nor the test asks for, so no neighbour acts.
    bool isQuiet = false;
};

/// The stand-in game server: HTTPS calls and the subscription socket on one loopback port. It serves
/// on a thread of its own for as long as it lives; its methods are for any thread and wait for it.
class Server {
public:
    static constexpr const char* host = "127.0.0.1";
    static constexpr int always = INT_MAX;

    /// Throws when the port or the folder is in use. A save that cannot be read is kept under another
    /// name, and the copy from the last start takes its place.
    explicit Server(const ServerOptions& options);
    ~Server();

    int Port() const;
    const std::filesystem::path& CertificateFile() const { return certificate.file; }
    const std::string& ClientSecret() const { return clientSecret; }
    /// Another whenever the server has to start anew.
    const std::string& SaveName() const { return saveName; }

    /// Writes a client configuration file that leads here into the server's folder, and returns its path.
    std::filesystem::path WriteClientConfiguration() const;

    // The rest is for tests. Paths are taken with or without their leading slash.

    /// Adds or replaces a call. The handler runs on the server's thread.
    void Serve(std::string_view path, Handler handler, Access access = Access::LoggedIn);
    /// Completes every new player, after the features have. On the server's thread.
    void OnNewPlayer(std::function<void(const Player&)> step);
    /// Serves a call as though it had come over HTTP, but unrecorded and past every fault.
    Reply Post(std::string_view path, const ValueDictionary& parameters, const std::string& accessToken = {});
    /// Reads or changes the saved state, on the server's thread. Those concerned are sent what changes.
    void WithState(const std::function<void(State&)>& action);
    /// Also runs the events that fall due.
    void AdvanceClock(TimeSpan span);
    /// Runs the events that are due, as the server does by itself several times a second.
    void RunDueEvents();

    /// Makes the next requests for a path go wrong. Faults laid for one path take their turns in order.
    void Inject(std::string_view path, const Fault& fault, int times = 1);
    /// Asks for every other request whether and how it goes wrong, on the server's thread.
    void Disturb(FaultChoice choice);
    void ClearFaults();
    /// Serves the requests that `Fault::Delay` held, oldest first.
    void ReleaseDelayed();
    /// While offline, every connection is cut and new ones are refused.
    void SetOnline(bool online);

    void Push(const ValueDictionary& payload, const Audience& audience = {});
    void CloseSockets(int code = 1000, const std::string& reason = {});
    void DropSockets();
    int CountSockets(const Audience& audience = {});

    /// What has arrived, oldest first: all of it, or that for one path.
    std::vector<Request> Requests(std::optional<std::string_view> path = {});

private:
    void ForEachSocket(const std::function<void(Socket&)>& action);

    FolderLock lock;
    Certificate certificate;
    std::string clientSecret;
    std::string saveName;
    /// Owned by the listener.
    Dispatcher* dispatcher;
    std::unique_ptr<Listener> listener;
};

} // namespace LocalServer
