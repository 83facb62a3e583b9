#pragma once

#include "localserver/core/player.h"
#include "localserver/core/refusal.h"
#include "localserver/core/request.h"

namespace LocalServer {

/// A call that is being served. Its handler reads the parameters, changes the state and fills the answer. Changes to
/// the caller's own state are added to the answer automatically, and changes that concern others are pushed to them:
///
///     game.AddCall("game/user/select_avatar/", [](Call& call, const Player& player) {
///         player.Rows("user")["avatar_id"] = call.Int("avatar_id");
///     });
class Call {
public:
    Call(const Request& request, State& state, std::optional<int> userId)
        : request(request), state(state), userId(userId) {}

    /// In characters. Longer than any token that clients send.
    static constexpr int longestText = 4096;
    /// More items than clients ever send in one list.
    static constexpr int longestList = 500;
    /// The limit for a list of players, which is twice as many as clients ask about at once.
    static constexpr int mostPlayers = 100;

    /// The parameter as it was sent, or null. Refuses the call when a text or a list in it is too long, so that a
    /// handler can save whatever it reads.
    const Value& Parameter(std::string_view name, int maxLength = longestText) const;

    /// Whether a parameter was given. An empty text counts as not given, since that is how a form sends null.
    bool Has(std::string_view name) const;

    /// These read the parameters of forms and of socket frames. They refuse the call when one is missing or malformed.
    std::string Text(std::string_view name, int maxLength = longestText) const;
    int Int(std::string_view name) const;
    int64_t Long(std::string_view name) const;
    bool Bool(std::string_view name) const;
    /// Parses a parameter whose text is JSON: `call.Parsed<ValueDictionary>("costs")`.
    template <class T>
    T Parsed(std::string_view name) const {
        return Require(ParsedJson(name).TryAs<T>(), name);
    }
    /// The numbers in a list, without duplicates. A form leaves out an empty list, so a missing parameter counts as
    /// one.
    std::vector<int64_t> Longs(std::string_view name, int maxCount = longestList) const;
    /// Runs the action for each number in a list. Numbers that the action refuses are skipped, but when it refuses all
    /// of them, the whole call is refused.
    void ForEach(std::string_view list, const std::function<void(int64_t number)>& action) const;

    /// Refuses the call when the parameter differs from the actual value, which happens when the client has missed a
    /// change: `call.Expect("expected_tier", hero.At("hero_tier"))`.
    void Expect(std::string_view name, const Value& actual) const;

    /// Refuses the call when it had no valid access token. `UserId` and `Caller` do the same.
    void RequireLogin() const;
    int UserId() const;
    std::optional<int> LoggedInUser() const { return userId; }
    void LogInAs(int id) { userId = id; }
    Player Caller() const { return {state, UserId()}; }
    /// Removes the rows that are null because they have ended, but only at a login. A client that has just started
    /// never knew these rows. A client that resumes must still be told that they are gone.
    void DropForgottenRows(const ValueDictionary& rows) const;

    const Request& request;
    State& state;
    ValueDictionary answer;
    /// Set by handlers that invalidate access tokens. The sockets that were opened with those tokens are then closed.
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
