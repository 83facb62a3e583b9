#pragma once

#include "localserver/core/player.h"
#include "localserver/core/refusal.h"
#include "localserver/core/request.h"

namespace LocalServer {

/// A call that is being served. Its handler reads the parameters, changes the state and fills the answer. Clients
/// receive the changes of members that were added with `Game::AddMember`, so the handler needn't send these:
///
///     game.AddCall("game/user/select_avatar/", [](Call& call, const Player& player) {
///         player.User()["avatar_id"] = call.Int("avatar_id");
///     });
class Call {
public:
    Call(const Request& request, State& state, std::optional<int> userId)
        : request(request), state(state), userId(userId) {}

    /// The maximum length of a text in a parameter, in UTF-16 units. Handlers can set another limit for a parameter.
    static constexpr int longestText = 4096;
    /// The maximum number of items in a list or a dictionary that a client sends.
    static constexpr int longestList = 500;
    /// The maximum number of players about whom a call may ask. It is twice as many as clients ask about at once.
    static constexpr int mostPlayers = 100;

    /// Returns the parameter as it was sent, or null. Refuses the call if a text or a list in the parameter is too
    /// long. So a handler can save everything that it reads.
    const Value& Parameter(std::string_view name, int maxLength = longestText) const;

    /// Whether the call has this parameter. An empty text doesn't count, because calls over HTTP contain it in place of
    /// null.
    bool Has(std::string_view name) const;

    /// This and the next three functions return a parameter of the call. They refuse the call if the parameter is
    /// missing or malformed.
    std::string Text(std::string_view name, int maxLength = longestText) const;
    int Int(std::string_view name) const;
    int64_t Long(std::string_view name) const;
    bool Bool(std::string_view name) const;
    /// Parses a parameter whose text is JSON: `call.Parsed<DictionaryRef>("costs")`.
    template <class T>
    T Parsed(std::string_view name) const {
        return Require(ParsedJson(name).TryAs<T>(), name);
    }
    /// Returns the numbers in a parameter that is a list, without duplicates. Returns none if the parameter is missing,
    /// because calls over HTTP can't contain an empty list.
    std::vector<int64_t> Longs(std::string_view name, int maxCount = longestList) const;
    /// Runs the action for each number in the call's parameter `list`. If the action throws a `Refusal` for a number,
    /// continues with the next one. The call is only refused if this happens for all numbers.
    void TryForEach(std::string_view list, const std::function<void(int64_t number)>& action) const;

    /// Refuses the call if the parameter differs from the actual value. This happens when the client has missed a
    /// change: `call.Expect("expected_tier", hero.At("hero_tier"))`.
    void Expect(std::string_view name, const Value& actual) const;
    /// Refuses the call because this parameter has a value that the game never sends.
    [[noreturn]] static void RefuseParameter(std::string_view name);

    /// Refuses the call if the caller isn't logged in. `UserId` and `Caller` do this, too.
    void RequireLogin() const;
    int UserId() const;
    std::optional<int> LoggedInUser() const { return userId; }
    void LogInAs(int id) { userId = id; }
    Player Caller() const { return {state, UserId()}; }
    /// Removes the null values from `rows` if this call is a login. A null tells clients that a row is gone, which a
    /// client that has just started needn't know.
    void DropNullsAtLogin(const DictionaryRef& rows) const;

    const Request& request;
    State& state;
    DictionaryRef answer;
    /// Set by handlers that make access tokens invalid. The sockets that were opened with these tokens are then closed.
    bool invalidatesTokens = false;

private:
    template <class T>
    static T Require(std::optional<T> parameter, std::string_view name) {
        if (!parameter)
            RefuseParameter(name);
        return std::move(*parameter);
    }
    Value ParsedJson(std::string_view name) const;

    std::optional<int> userId;
};

} // namespace LocalServer
