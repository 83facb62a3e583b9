/*
 * Keeps login accounts as dictionaries in the list "accounts" of the state's root, beside the
 * client secret. Lookups by device or token first compute the digest and then search the list with
 * `Find`. A new token's plain text goes only to the caller, since the account keeps just its
 * digest.
 */
#include "localserver/accounts.h"

#include "localserver/tokens.h"

namespace LocalServer {
namespace {

std::string Issue(const ValueDictionary& account, std::string_view key) {
    std::string token = NewToken();
    // Overwrites the digest of the earlier token, so `Find` no longer matches that token.
    account.Set(key, DigestOf(token));
    return token;
}

} // namespace

std::string Accounts::ClientSecret() {
    Value& secret = state.Root()["client_secret"];
    // `secret` is a reference into the state, so a secret made here is kept for later calls.
    if (secret.IsNull())
        secret = NewToken();
    return secret.AsText();
}

ValueDictionary Accounts::OfDevice(const std::string& deviceId) {
    // The identifier alone opens the account, so it is as much a secret as a token.
    const std::string digest = DigestOf(deviceId);
    if (const auto account = Find("device_digest", digest))
        return *account;
    const ValueDictionary account{{"device_digest", digest}};
    ListAt(state.Root(), "accounts").Add(account);
    return account;
}

std::optional<ValueDictionary> Accounts::WithRefreshToken(const std::string& token) const {
    return Find("refresh_token_digest", DigestOf(token));
}

std::optional<int> Accounts::UserWithAccessToken(const std::string& token) const {
    const auto account = Find("access_token_digest", DigestOf(token));
    // Null if the token is unknown, and also if its account has no "user_id" yet.
    return account ? account->Get("user_id").TryAs<int>() : std::nullopt;
}

std::vector<ValueDictionary> Accounts::OfUser(int userId) const {
    std::vector<ValueDictionary> found;
    for (const Value& account : state.Root().Get("accounts").AsOr<ValueList>()) {
        // Accounts without a player have no "user_id", so they don't match.
        if (account.Get("user_id") == Value(userId))
            found.push_back(account.AsDictionary());
    }
    return found;
}

std::string Accounts::IssueRefreshToken(const ValueDictionary& account) {
    return Issue(account, "refresh_token_digest");
}

std::string Accounts::IssueAccessToken(const ValueDictionary& account) {
    return Issue(account, "access_token_digest");
}

std::optional<ValueDictionary> Accounts::Find(std::string_view key, const Value& value) const {
    for (const Value& account : state.Root().Get("accounts").AsOr<ValueList>()) {
        if (account.Get(key) == value)
            return account.AsDictionary();
    }
    return std::nullopt;
}

} // namespace LocalServer
