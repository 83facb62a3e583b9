#include "localserver/server.h"

#include "localserver/accounts/accounts.h"
#include "localserver/core/dispatcher.h"
#include "localserver/wire/listener.h"
#include "runtime/files.h"
#include "runtime/json.h"

namespace LocalServer {
namespace {

/// Returns the private key for a save that has none yet. Earlier versions of the server kept the key in a file. If this
/// file exists, returns the key from it, and otherwise a new key.
std::string KeyFromFileOrNew(const std::filesystem::path& folder, const std::string& saveName) {
    const std::filesystem::path namedFile = folder / ("key-" + saveName + ".pem");
    // The first versions of the server called the file "key.pem". Adds the name of this save to the file name, so that
    // a later save in the same folder gets a key of its own.
    if (const std::filesystem::path unnamedFile = folder / "key.pem"; std::filesystem::exists(unnamedFile))
        std::filesystem::rename(unnamedFile, namedFile);
    const std::string previousKey = std::filesystem::exists(namedFile) ? ReadFile(namedFile) : "";
    return Certificate::KeepOrMakeKey(previousKey);
}

} // namespace

Server::Server(const ServerOptions& options) : lock(options.folder) {
    // Renames the save of an early version of the server, which had no database. This version can't read it.
    if (const std::filesystem::path oldSave = options.folder / "state.json"; std::filesystem::exists(oldSave))
        SetAside(oldSave);
    auto ownedDispatcher =
        std::make_unique<Dispatcher>(options.folder / "save.db", options.recordsRequests, options.isQuiet);
    dispatcher = ownedDispatcher.get();
    std::string key;
    dispatcher->RunAction([&](State& state) {
        clientSecret = Accounts(state).ClientSecret();
        saveName = state.Global().At("save_name").AsText();
        // Saves the private key, so that the server has the same key after each start. Clients store their login under
        // the server's public key, and would not find it under a new one.
        Value& savedKey = state.Global()["private_key"];
        if (savedKey.IsNull())
            savedKey = KeyFromFileOrNew(options.folder, saveName);
        key = savedKey.AsText();
    });
    certificate = Certificate::LoadOrCreate(std::filesystem::absolute(options.folder), key, options.hostNames);
    listener = std::make_unique<Listener>(options.port, certificate, std::move(ownedDispatcher));
}

Server::~Server() = default;

int Server::Port() const {
    return listener->Port();
}

std::filesystem::path Server::WriteClientConfiguration() const {
    const DictionaryRef content{{"appServerDomain", host},
                                {"appServerSecurePort", Port()},
                                {"subscriptionServerDomain", host},
                                {"subscriptionServerPort", Port()},
                                {"useSecureWebSocket", true},
                                // The name under which earlier versions of the client stored the login. The client
                                // needs it to find that login.
                                {"refreshTokenPrefix", saveName},
                                {"clientSecret", clientSecret},
                                {"caFile", certificate.file.string()},
                                {"idempotencyKeysEnabled", true}};
    const std::filesystem::path file = certificate.file.parent_path() / "client.json";
    WriteFileAtomically(file, Json::Write(content, {.indented = true}), FileAccess::OwnerOnly);
    return file;
}

void Server::Serve(std::string_view path, Handler handler, Access access) {
    listener->RunAndWait([&] { dispatcher->game.ReplaceCall(path, std::move(handler), access); });
}

void Server::OnNewPlayer(std::function<void(const Player&)> step) {
    listener->RunAndWait([&] { dispatcher->game.OnNewPlayer(std::move(step)); });
}

Reply Server::Post(std::string_view path, const DictionaryRef& parameters, const std::string& accessToken) {
    // Copies the parameters deeply, so that the server shares no lists or dictionaries with the caller.
    const Request request{.method = "POST",
                          .path = WithoutLeadingSlash(path),
                          .parameters = Value(parameters).DeepClone().AsDictionary(),
                          .accessToken = accessToken};
    Reply result;
    listener->RunAndWait([&] { dispatcher->Serve(request, [&](const Reply& reply) { result = reply; }); });
    return result;
}

void Server::WithState(const std::function<void(State&)>& action) {
    listener->RunAndWait([&] { dispatcher->RunAction(action); });
}

void Server::AdvanceClock(TimeSpan span) {
    listener->RunAndWait([&] { dispatcher->AdvanceClock(span.Ticks() / TimeSpan::ticksPerSecond); });
}

void Server::RunDueEvents() {
    listener->RunAndWait([&] { dispatcher->RunDueEvents(); });
}

void Server::Inject(std::string_view path, const Fault& fault, int times) {
    listener->RunAndWait([&] { dispatcher->Inject(WithoutLeadingSlash(path), fault, times); });
}

void Server::Disturb(FaultChoice choice) {
    listener->RunAndWait([&] { dispatcher->Disturb(std::move(choice)); });
}

void Server::ClearFaults() {
    listener->RunAndWait([&] { dispatcher->ClearFaults(); });
}

void Server::ReleaseDelayed() {
    listener->RunAndWait([&] { dispatcher->ReleaseDelayed(); });
}

void Server::SetOnline(bool online) {
    listener->RunAndWait([&] { listener->SetAccepting(online); });
}

void Server::Push(const DictionaryRef& payload, const Audience& audience) {
    listener->RunAndWait([&] { dispatcher->Push(payload, audience); });
}

void Server::CloseSockets(int code, const std::string& reason) {
    ForEachSocket([&](Socket& socket) { socket.Close(code, reason); });
}

void Server::DropSockets() {
    ForEachSocket(&Socket::Drop);
}

int Server::CountSockets(const Audience& audience) {
    int count = 0;
    listener->RunAndWait([&] { count = static_cast<int>(dispatcher->SocketsOf(audience).size()); });
    return count;
}

std::vector<Request> Server::Requests(std::optional<std::string_view> path) {
    std::vector<Request> found;
    listener->RunAndWait([&] {
        for (const Request& request : dispatcher->Requests()) {
            if (path && request.path != WithoutLeadingSlash(*path))
                continue;
            // Copies the parameters deeply, because the request leaves this thread. Plain copies share their lists and
            // dictionaries.
            found.emplace_back(request).parameters = Value(request.parameters).DeepClone().AsDictionary();
        }
    });
    return found;
}

void Server::ForEachSocket(const std::function<void(Socket&)>& action) {
    listener->RunAndWait([&] {
        for (const auto& socket : dispatcher->SocketsOf(/*audience=*/{}))
            action(*socket);
    });
}

} // namespace LocalServer
