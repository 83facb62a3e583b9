#include "localserver/accounts/identities.h"

#include "localserver/accounts/accounts.h"
#include "localserver/accounts/tokens.h"
#include "runtime/text.h"

namespace LocalServer {
namespace {

constexpr int maxWrongPasswordsPerMinute = 10;

std::string Normalised(const std::string& email) {
    return ToLower(Trim(email));
}

} // namespace

DictionaryRef Identities::Register(const std::string& email, const std::string& password) {
    if (Accounts(state).Find("email", Normalised(email)))
        throw Refusal("There's already an account with this email. Log in to that account instead.");
    const std::string salt = NewToken();
    return Accounts(state).Create({{"channel", passwordLogin},
                                   {"name", Trim(email)},
                                   {"email", Normalised(email)},
                                   {"salt", salt},
                                   {"password_digest", DigestOfPassword(password, salt)}});
}

DictionaryRef Identities::WithPassword(const std::string& email, const std::string& password) const {
    const InvalidGrant wrongCredentials("The email or the password is wrong.");
    const auto account = Accounts(state).Find("email", Normalised(email));
    if (!account)
        throw wrongCredentials;
    const std::string salt = account->At("salt").AsText();
    // Wrong passwords are counted for at most one minute. The salt identifies the account.
    std::erase_if(state.wrongPasswords, [&](const auto& attempt) { return attempt.second <= state.Now() - 60; });
    // Refuses further attempts before it computes the digest. Computing it is slow, and the server can't serve anybody
    // else meanwhile.
    if (state.wrongPasswords.count(salt) >= maxWrongPasswordsPerMinute)
        throw Refusal("There were too many attempts with a wrong password. Try again in a minute.", 429);
    if (!AreSameSecret(account->At("password_digest").AsText(), DigestOfPassword(password, salt))) {
        state.wrongPasswords.emplace(salt, state.Now());
        throw wrongCredentials;
    }
    state.wrongPasswords.erase(salt);
    return *account;
}

DictionaryRef Identities::FindOrCreateForAppleToken(const std::string& token) {
    if (token.empty())
        throw InvalidGrant("Your Apple ID couldn't be checked. Please try again.");
    // The client sends a permanent identifier as the token, so the account is found again at the next login.
    const std::string digest = DigestOf(token);
    if (const auto account = Accounts(state).Find("apple_digest", digest))
        return *account;
    return Accounts(state).Create({{"channel", appleLogin}, {"name", "Apple ID"}, {"apple_digest", digest}});
}

std::vector<DictionaryRef> Identities::LinkedTo(int userId) const {
    std::vector<DictionaryRef> linked = Accounts(state).OfUser(userId);
    std::erase_if(linked, [](const DictionaryRef& account) { return !account.Contains("channel"); });
    return linked;
}

} // namespace LocalServer
