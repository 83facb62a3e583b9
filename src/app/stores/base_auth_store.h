#pragma once

#include "app/storage/persistent_key_value_storage.h"
#include "app/stores/base_store.h"

namespace Nuvo {

class ILoginAuth;
struct BaseLoginPacket;

/// The tokens of the login. The refresh token is kept across launches, the access token only in memory.
class BaseAuthStore : public BaseStore<BaseAuthStore> {
public:
    /// The login that is used instead of the stored token, or null. Account linking sets it and then restarts the game,
    /// to switch to another account.
    static inline Ref<ILoginAuth> overrideLogin;

    const std::optional<std::string>& RefreshToken() const { return refreshToken; }
    /// Stores the token for later logins, unless it is empty.
    void SetRefreshToken(const std::string& token);
    /// Stops using the refresh token after the server has refused it, but keeps it in the storage.
    void DropRefreshToken() { refreshToken.reset(); }

    /// Stores the tokens. Returns false if there is no access token, as for an account without a game user. Otherwise,
    /// begins the observations that need a login.
    bool ProcessLoginPacket(const BaseLoginPacket& packet);

    std::optional<std::string> accessToken;
    bool isLoggedIn = false;

protected:
    virtual std::string RefreshTokenKey() const { return "refresh_token"; }

    void OnConstructed() override { UseStoredToken(RefreshTokenKey()); }
    /// Reads the refresh token that is stored under this key, so that the next login uses it. Does nothing if there is
    /// none.
    void UseStoredToken(const std::string& key);

private:
    std::optional<std::string> refreshToken;
    SecureKeyValueStorage persistentKeyValueStorage;
};

} // namespace Nuvo
