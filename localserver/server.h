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
    /// The folder for the certificate and the saved state.
    std::filesystem::path folder;
    /// 0 chooses a free port.
    int port = 0;
    /// The host names and addresses for which a new certificate is valid.
    std::vector<std::string> hostNames{"localhost", "127.0.0.1"};
    /// Whether the server keeps every request, for `Server::Requests`.
    bool recordsRequests = false;
    /// For tests: nothing happens unless a player or the test causes it. Neighbours, for example, do nothing.
    bool isQuiet = false;
};

/// The stand-in game server. It serves HTTPS calls and the WebSocket on one loopback port, on a thread of its own. Its
/// functions can be called from any thread. They wait until the server's thread has done the work.
class Server {
public:
    static constexpr const char* host = "127.0.0.1";
    static constexpr int always = INT_MAX;

    /// Throws if the port or the folder is in use. A save that can't be read is renamed and kept. The copy from the
    /// last start replaces it, or a new save if there is no usable copy.
    explicit Server(const ServerOptions& options);
    ~Server();

    int Port() const;
    const std::filesystem::path& CertificateFile() const { return certificate.file; }
    const std::string& ClientSecret() const { return clientSecret; }
    /// Identifies the save. If the server has to begin with a new save, the name is a new one.
    const std::string& SaveName() const { return saveName; }

    /// Writes a client configuration file into the server's folder, and returns its path. Clients that use this file
    /// connect to this server.
    std::filesystem::path WriteClientConfiguration() const;

    // The functions below are for tests. Each path may begin with a slash, but need not.

    /// Adds or replaces a call. The handler runs on the server's thread.
    void Serve(std::string_view path, Handler handler, Access access = Access::LoggedIn);
    /// Adds a step that runs for every new player, after the steps of the features. It runs on the server's thread.
    void OnNewPlayer(std::function<void(const Player&)> step);
    /// Serves a call as if it had come over HTTP, but doesn't record it and applies no faults.
    Reply Post(std::string_view path, const DictionaryRef& parameters, const std::string& accessToken = {});
    /// Runs `action` on the server's thread. The action can read and change the saved state. Clients receive the
    /// changes that concern them.
    void WithState(const std::function<void(State&)>& action);
    /// Advances the server's clock, and runs the events that are due by then.
    void AdvanceClock(TimeSpan span);
    /// Runs the events that are due, as the server does by itself several times a second.
    void RunDueEvents();

    /// Applies a fault to the next `times` requests for a path. Several faults for the same path take effect one after
    /// the other.
    void Inject(std::string_view path, const Fault& fault, int times = 1);
    /// Makes the server call `choice` for each request, to choose a fault or none. A fault that was set with `Inject`
    /// takes precedence. `choice` runs on the server's thread.
    void Disturb(FaultChoice choice);
    void ClearFaults();
    /// Serves the requests that `Fault::Delay` has held back, the oldest first.
    void ReleaseDelayed();
    /// Switches the server's network on or off. While it is off, all connections are cut and new ones are refused.
    void SetOnline(bool online);

    void Push(const DictionaryRef& payload, const Audience& audience = {});
    void CloseSockets(int code = 1000, const std::string& reason = {});
    void DropSockets();
    int CountSockets(const Audience& audience = {});

    /// Returns the recorded requests, the oldest first. With a path, returns only the requests for that path.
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
