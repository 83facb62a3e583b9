#include "localserver/routes.h"

#include "runtime/format.h"

namespace LocalServer {

void Routes::Add(std::string_view path, Handler handler, Access access) {
    calls.Set(WithoutLeadingSlash(path), {std::move(handler), access});
}

void Routes::AddChannel(std::string_view path) {
    channels.Add(WithoutLeadingSlash(path));
}

void Routes::Serve(Call& call) const {
    const Route* route = calls.Find(call.request.path);
    if (!route || call.request.method != "POST")
        throw Refusal(Format("The local server does not serve {0} {1}", call.request.method, call.request.path), 404);
    if (route->access == Access::LoggedIn)
        call.RequireLogin();
    route->handler(call);
}

void Routes::FillLoginPacket(Call& call) const {
    for (const Handler& step : loginSteps)
        step(call);
}

} // namespace LocalServer
