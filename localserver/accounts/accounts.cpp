/*
 * Keeps login accounts as documents of one kind in the state, and finds them by asking the state
 * for the ids of documents whose member has a given value. Device ids and tokens are turned into
 * digests before a search, because only digests are saved. `MakeClientSecret` has to run before
 * `ClientSecret`, which only reads.
 */
#include "localserver/accounts/accounts.h"

#include "localserver/accounts/tokens.h"

namespace LocalServer {
namespace {

constexpr const char* accountsKind = "accounts";

std::string IssueToken(const DictionaryRef& account, std::string_view digestKey) {
    std::string token = NewToken();
    account.Set(digestKey, DigestOf(token));
    return token;
}

} // namespace

void Accounts::MakeClientSecret() {
    // A second call would replace the secret, and `RequireClientSecret` would then refuse clients
    // that still send the old one.
    state.Global()["client_secret"] = NewToken();
}

std::string Accounts::ClientSecret() {
    return state.Global().At("client_secret").AsText();
}

DictionaryRef Accounts::Create(const DictionaryRef& members) {
    // The kind also names the counter, so accounts are numbered apart from players, which use the
    // counter "user".
    return state.Add(accountsKind, state.NextNumber(accountsKind), members);
}

DictionaryRef Accounts::FindOrCreateForDevice(const std::string& deviceId) {
    // Saves only a digest of the device's identifier, because anybody who knows the identifier can log in to the
    // account.
    const std::string digest = DigestOf(deviceId);
    if (const auto account = Find("device_digest", digest))
        return *account;
    return Create({{"device_digest", digest}});
}

std::optional<DictionaryRef> Accounts::WithRefreshToken(const std::string& token) const {
    return Find("refresh_token_digest", DigestOf(token));
}

std::optional<int> Accounts::UserWithAccessToken(const std::string& token) const {
    const auto account = Find("access_token_digest", DigestOf(token));
    return account ? account->Get("user_id").TryAs<int>() : std::nullopt;
}

std::vector<DictionaryRef> Accounts::OfUser(int userId) const {
    std::vector<DictionaryRef> found;
    for (const std::string& id : state.IdsWhere(accountsKind, "user_id", userId))
        found.push_back(state.Document(accountsKind, id));
    return found;
}

std::string Accounts::IssueRefreshToken(const DictionaryRef& account) {
    return IssueToken(account, "refresh_token_digest");
}

std::string Accounts::IssueAccessToken(const DictionaryRef& account) {
    return IssueToken(account, "access_token_digest");
}

std::optional<DictionaryRef> Accounts::Find(const std::string& key, const Value& value) const {
    const std::vector<std::string> ids = state.IdsWhere(accountsKind, key, value);
    // `LogInToIdentity` calls this in a loop until it gets null, so finding no account is a normal
    // result.
    return ids.empty() ? std::nullopt : std::optional(state.Document(accountsKind, ids.front()));
}

} // namespace LocalServer
