#include "game/core/stores/auth_store.h"

#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {

bool AuthStore::TryOtherLogin() {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    const std::string other = SecretVault::NameOfOther(triedKey);
    if (overrideLogin || !secrets.Contains(other))
        return false;
    if (RefreshToken()) {
        triedKey = other;
    } else {
        // The server no longer accepts the login that was tried, so this deletes it. Each login that is stored behind
        // it moves up by one key, so that no key in between stays empty.
        std::string name = triedKey;
        for (; secrets.Contains(SecretVault::NameOfOther(name)); name = SecretVault::NameOfOther(name))
            secrets.Set(name, secrets.Get(SecretVault::NameOfOther(name)));
        secrets.Remove(name);
    }
    UseStoredToken(triedKey);
    return true;
}

std::string AuthStore::RefreshTokenKey() const {
    return DeviceStorage::ServerKey(BaseAuthStore::RefreshTokenKey());
}

} // namespace Pellory
