#include "game/core/stores/auth_store.h"

#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {

bool AuthStore::TryOtherLogin() {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    const std::string nextKey = SecretVault::NameOfNextValue(triedKey);
    if (overrideLogin || !secrets.Contains(nextKey))
        return false;
    // `LoginController` drops the refresh token when the server no longer accepts it.
    const bool isTriedLoginAccepted = RefreshToken().has_value();
    if (isTriedLoginAccepted) {
        triedKey = nextKey;
    } else {
        // Deletes the login that was tried. Each login that is stored behind it moves up by one key, so that no key in
        // between stays empty.
        std::string key = triedKey;
        for (; secrets.Contains(SecretVault::NameOfNextValue(key)); key = SecretVault::NameOfNextValue(key))
            secrets.Set(key, secrets.Get(SecretVault::NameOfNextValue(key)));
        secrets.Remove(key);
    }
    UseStoredToken(triedKey);
    return true;
}

std::string AuthStore::RefreshTokenKey() const {
    return DeviceStorage::ServerKey(BaseAuthStore::RefreshTokenKey());
}

} // namespace Pellory
