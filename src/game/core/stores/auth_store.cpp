#include "game/core/stores/auth_store.h"

#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {
namespace {

/// Removes the login under this key. Each login that is stored behind it moves up by one key, so that no key in between
/// stays empty.
void MoveNextLoginTo(std::string key, KeyValueStore& secrets) {
    for (; secrets.Contains(SecretVault::NameOfNextValue(key)); key = SecretVault::NameOfNextValue(key))
        secrets.Set(key, secrets.Get(SecretVault::NameOfNextValue(key)));
    secrets.Remove(key);
}

} // namespace

// The device can have several logins. `NameOfNextValue` turns the key of one login into that of the next.
bool AuthStore::TryNextStoredLogin() {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    const std::string nextKey = SecretVault::NameOfNextValue(currentLoginKey);
    // If `overrideLogin` is set, the player has chosen that login, so no stored one may be used instead.
    if (overrideLogin || !secrets.Contains(nextKey))
        return false;
    // `LoginController` drops a refresh token that the server has refused.
    const bool wasRefused = !RefreshToken().has_value();
    if (wasRefused)
        MoveNextLoginTo(currentLoginKey, secrets);
    else
        currentLoginKey = nextKey;
    UseStoredToken(currentLoginKey);
    return true;
}

std::string AuthStore::RefreshTokenKey() const {
    return DeviceStorage::ServerKey(BaseAuthStore::RefreshTokenKey());
}

} // namespace Pellory
