#pragma once

#include "localserver/request.h"
#include "localserver/state.h"
#include "localserver/subscriptions.h"

namespace LocalServer {

class Routes;

/// Ends a call with an error answer that carries the message, and undoes what the call changed.
struct Refusal : Error {
    explicit Refusal(const std::string& message, int status = 400) : Error(message), status(status) {}

    int status;
};

/// One call while it is served. A handler reads parameters, changes the state and fills the answer:
///
///     routes.Add("game/user/select_avatar/", [](Call& call) {
///         call.User()["avatar_id"] = call.Int("avatar_id");
///         call.answer["user"] = call.User();
///     });
class Call {
public:
    struct PendingPush {
        Audience audience;
        ValueDictionary payload;
    };

    Call(const Request& request, State& state, const Routes& routes, std::optional<int> userId)
        : request(request), state(state), routes(routes), userId(userId) {}

    /// Whether a parameter was given. A form sends null as an empty text, so that counts as not given.
    bool Has(std::string_view name) const;

    /// These read a form and a frame alike, and refuse the call when the parameter is missing or malformed.
    std::string Text(std::string_view name) const;
    int Int(std::string_view name) const;
    int64_t Long(std::string_view name) const;
    bool Bool(std::string_view name) const;
    /// A parameter that holds JSON text.
    Value ParsedJson(std::string_view name) const;
    /// Empty when missing, which is how a form sends an empty list.
    std::vector<int64_t> Longs(std::string_view name) const;

    /// Refuses the call when it carried no valid access token, as do the accessors below.
    void RequireLogin() const;
    int UserId() const;
    void LogInAs(int id) { userId = id; }
    /// Everything saved about the caller; each feature keeps its own members here.
    ValueDictionary Player() const;
    /// The caller's "user" record, as answers carry it.
    ValueDictionary User() const { return DictionaryAt(Player(), "user"); }

    /// Goes out after the answer, unless the call is refused.
    void Push(Audience audience, ValueDictionary payload) { pushes.push_back({audience, payload}); }
    const std::vector<PendingPush>& Pushes() const { return pushes; }

    const Request& request;
    State& state;
    const Routes& routes;
    ValueDictionary answer;

private:
    std::optional<int> userId;
    std::vector<PendingPush> pushes;
};

} // namespace LocalServer
