#pragma once

#include "localserver/core/refusal.h"
#include "localserver/core/state.h"

namespace LocalServer {

/// Refuses credentials for good. A client presents those of any other refusal again.
struct InvalidGrant : Refusal {
    explicit InvalidGrant(const std::string& message) : Refusal(message, {{"code", "invalid_grant"}}, 401) {}
};

/// Who may log in, and as which player. An account is a document; it has a
/// "user_id" once its player has been created. Tokens are saved only as digests.
class Accounts {
public:
    /// Marks that of a device which is disconnected: from then on it has no player.
    static constexpr const char* endsAtNextLogin = "ends_at_next_login";

    explicit Accounts(State& state) : state(state) {}

    void MakeClientSecret();
    /// What every client must present.
    std::string ClientSecret();

    /// With these members.
    ValueDictionary Create(const ValueDictionary& members);

    /// A device that is new to the server gets a new account.
    ValueDictionary OfDevice(const std::string& deviceId);
    std::optional<ValueDictionary> WithRefreshToken(const std::string& token) const;
    std::optional<int> UserWithAccessToken(const std::string& token) const;
    /// The first with that member.
    std::optional<ValueDictionary> Find(const std::string& key, const Value& value) const;
    std::vector<ValueDictionary> OfUser(int userId) const;

    /// Each ends the account's earlier token of the same kind.
    static std::string IssueRefreshToken(const ValueDictionary& account);
    static std::string IssueAccessToken(const ValueDictionary& account);

private:
    State& state;
};

} // namespace LocalServer
