#pragma once

#include "localserver/core/player.h"
#include "localserver/core/refusal.h"
#include "localserver/core/request.h"

namespace LocalServer {

/// One call while it is served. A handler reads parameters, changes the state and fills the answer. What it
/// changes in the caller's state is added to the answer by itself, and what it changes for others is pushed:
///
///     game.AddCall("game/user/select_avatar/", [](Call& call, const Player& player) {
///         player.Rows("user")["avatar_id"] = call.Int("avatar_id");
///     });
class Call {
public:
    Call(const Request& request, State& state, std::optional<int> userId)
        : request(request), state(state), userId(userId) {}

    /// More than any token has.
    static constexpr int longestText = 4096;
    /// More than any client sends at once.
    static constexpr int longestList = 500;
    /// Twice as many players as a client asks about at once.
    static constexpr int mostPlayers = 100;

    /// As it was sent, or null. Everything is read through this, which refuses the call when a text or a list has no
    /// end, so that whatever was read may be kept.
    const Value& Parameter(std::string_view name, int maxLength = longestText) const;

    /// Whether a parameter was given. A form sends null as an empty text, so that counts as not given.
    bool Has(std::string_view name) const;

    /// These read a form and a frame alike, and refuse the call when the parameter is missing or malformed.
    std::string Text(std::string_view name, int maxLength = longestText) const;
    int Int(std::string_view name) const;
    int64_t Long(std::string_view name) const;
    bool Bool(std::string_view name) const;
    /// What a parameter's JSON text holds: `call.Parsed<ValueDictionary>("costs")`.
    template <class T>
    T Parsed(std::string_view name) const {
        return Require(ParsedJson(name).TryAs<T>(), name);
    }
    /// Each of them once. Empty when missing, which is how a form sends an empty list.
    std::vector<int64_t> Longs(std::string_view name, int maxCount = longestList) const;
    /// Does it with each number of a list. Those that are refused are left out, unless all are.
    void ForEach(std::string_view list, const std::function<void(int64_t number)>& action) const;

    /// Refuses the call when the client expects anything else there, as it does after missing a change:
    /// `call.Expect("expected_tier", hero.At("hero_tier"))`.
    void Expect(std::string_view name, const Value& actual) const;

    /// Refuses the call when it carried no valid access token, as do the accessors below.
    void RequireLogin() const;
    int UserId() const;
    std::optional<int> LoggedInUser() const { return userId; }
    void LogInAs(int id) { userId = id; }
    Player Caller() const { return {state, UserId()}; }
    /// At a login, takes out the rows that have ended. A client that has just started never knew of them. One that
    /// resumes has yet to hear that they are gone.
    void DropForgottenRows(const ValueDictionary& rows) const;

    const Request& request;
    State& state;
    ValueDictionary answer;
    /// Some access tokens are no longer valid, so the sockets that were opened with them are closed.
    bool endsSessions = false;

private:
    template <class T>
    static T Require(std::optional<T> parameter, std::string_view name) {
        if (!parameter)
            RefuseParameter(name);
        return std::move(*parameter);
    }
    [[noreturn]] static void RefuseParameter(std::string_view name);
    Value ParsedJson(std::string_view name) const;

    std::optional<int> userId;
};

} // namespace LocalServer
