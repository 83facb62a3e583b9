#pragma once

#include "localserver/call.h"
#include "runtime/hash_set.h"

namespace LocalServer {

using Handler = std::function<void(Call&)>;

enum class Access { LoggedIn, Anyone };

/// What the server serves. Each feature adds its share in one function; see `features/features.h`.
class Routes {
public:
    /// A call, over HTTP and over the socket alike. Replaces an earlier one of the same path.
    void Add(std::string_view path, Handler handler, Access access = Access::LoggedIn);
    void AddChannel(std::string_view path);

    /// Adds to the answer of a login or a resume.
    void OnLogin(Handler step) { loginSteps.push_back(std::move(step)); }

    /// Refuses a path that is not served, and a caller who may not use it.
    void Serve(Call& call) const;
    bool HasChannel(const std::string& path) const { return channels.Contains(path); }
    void FillLoginPacket(Call& call) const;

private:
    struct Route {
        Handler handler;
        Access access;
    };

    Dictionary<std::string, Route> calls;
    HashSet<std::string> channels;
    std::vector<Handler> loginSteps;
};

} // namespace LocalServer
