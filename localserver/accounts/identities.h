#pragma once

#include "localserver/core/state.h"

namespace LocalServer {

/// The accounts with which players log in by a password or an Apple ID. The member "channel" says which of the two it
/// is: `passwordLogin` or `appleLogin`. "user_id" is the player to whom the account is linked, and is missing if there
/// is none.
class Identities {
public:
    static constexpr int passwordLogin = 20;
    static constexpr int appleLogin = 39;

    explicit Identities(State& state) : state(state) {}

    DictionaryRef Register(const std::string& email, const std::string& password);
    DictionaryRef WithPassword(const std::string& email, const std::string& password) const;
    /// Returns the account for an Apple ID token. The server has no way to verify tokens, so it creates an account for
    /// every token that it doesn't know. Refuses the call if the token is empty.
    DictionaryRef FindOrCreateForAppleToken(const std::string& token);

    std::vector<DictionaryRef> LinkedTo(int userId) const;

private:
    State& state;
};

} // namespace LocalServer
