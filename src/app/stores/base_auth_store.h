#pragma once

#include "app/storage/persistent_key_value_storage.h"
#include "app/stores/base_store.h"

namespace Nuvo {

class ILoginAuth;
struct BaseLoginPacket;

/// The tokens of the login. The refresh token is kept across launches, the access token only in memory.
class BaseAuthStore : public BaseStore<BaseAuthStore> {
public:
    /// While set, logins use it instead of the stored token. It outlasts a restart, which is how
    /// account linking switches accounts.
    static inline Ref<ILoginAuth> overrideLogin;

    const std::optional<std::string>& RefreshToken() const { return refreshToken; }
    /// Ignores an empty token.
    void SetRefreshToken(const std::string& token);
    /// For this launch, once the server has refused it. It stays stored until another takes its place.
    void DropRefreshToken() { refreshToken.reset(); }

    /// False when the packet has no access token, as for an account without a game user.
    bool ProcessLoginPacket(const BaseLoginPacket& packet);

    std::optional<std::string> accessToken;
    bool isLoggedIn = false;

protected:
    virtual std::string RefreshTokenKey() const { return "refresh_token"; }

    void OnConstructed() override { UseStoredToken(RefreshTokenKey()); }
    /// Logs in with the one that is kept under the key, if there is one.
    void UseStoredToken(const std::string& key);

private:
    std::optional<std::string> refreshToken;
    SecureKeyValueStorage persistentKeyValueStorage;
};

} // namespace Nuvo
