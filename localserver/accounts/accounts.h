#pragma once

#include "localserver/core/refusal.h"
#include "localserver/core/state.h"

namespace LocalServer {

/// Refuses a login because its credentials aren't valid. Clients then don't try the same credentials again.
struct InvalidGrant : Refusal {
    explicit InvalidGrant(const std::string& message) : Refusal(message, {{"code", "invalid_grant"}}, 401) {}
};

/// The accounts with which clients log in. Each account is a document. Its "user_id" is the id of the account's player,
/// and is missing as long as the account has no player.
class Accounts {
public:
    /// An account with this member belongs to a device that has signed out. Its access token stays valid until the next
    /// login with the account's refresh token, or the next login to its player.
    static constexpr const char* endsAtNextLogin = "ends_at_next_login";

    /// When a client logs in with a password or an Apple ID, and the account has no player, this member of the account
    /// is set to the digest of the device's id. By it, the call that creates the player can find the account. This call
    /// keeps the member, because the client may repeat it.
    static constexpr const char* deviceCreatingPlayerKey = "first_device_digest";

    explicit Accounts(State& state) : state(state) {}

    void MakeClientSecret();
    /// Returns the secret that every client must send to log in.
    std::string ClientSecret();

    /// Creates an account with these members.
    DictionaryRef Create(const DictionaryRef& members);

    /// Returns the account of a device. Creates one if the device is new to the server.
    DictionaryRef FindOrCreateForDevice(const std::string& deviceId);
    std::optional<DictionaryRef> WithRefreshToken(const std::string& token) const;
    std::optional<int> UserWithAccessToken(const std::string& token) const;
    /// Returns the first account whose member `key` has this value, or null.
    std::optional<DictionaryRef> Find(const std::string& key, const Value& value) const;
    std::vector<DictionaryRef> OfUser(int userId) const;

    /// This function and the next one create a token for the account. The account's earlier token of the same kind
    /// becomes invalid.
    static std::string IssueRefreshToken(const DictionaryRef& account);
    static std::string IssueAccessToken(const DictionaryRef& account);

private:
    State& state;
};

} // namespace LocalServer
