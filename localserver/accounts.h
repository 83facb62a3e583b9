#pragma once

#include "localserver/state.h"

namespace LocalServer {

/// Who may log in, and as which player. An account is a dictionary in the state; it has a
/// "user_id" once its player has been created. Tokens are saved only as digests.
class Accounts {
public:
    explicit Accounts(State& state) : state(state) {}

    /// What every client must present; made at the first start.
    std::string ClientSecret();

    /// A device that is new to the server gets a new account.
    ValueDictionary OfDevice(const std::string& deviceId);
    std::optional<ValueDictionary> WithRefreshToken(const std::string& token) const;
    std::optional<int> UserWithAccessToken(const std::string& token) const;
    /// The first with that member.
    std::optional<ValueDictionary> Find(std::string_view key, const Value& value) const;
    std::vector<ValueDictionary> OfUser(int userId) const;

    /// Each ends the account's earlier token of the same kind.
    static std::string IssueRefreshToken(const ValueDictionary& account);
    static std::string IssueAccessToken(const ValueDictionary& account);

private:
    State& state;
};

} // namespace LocalServer
