#include "game/core/stores/auth_store.h"

#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {

bool AuthStore::TryOtherLogin() {
    const std::string key = SecretVault::NameOfOther(RefreshTokenKey());
    if (overrideLogin || !DeviceStorage::Secrets().Contains(key))
        return false;
    otherTokenKey = key;
    UseStoredToken();
    return true;
}

std::string AuthStore::RefreshTokenKey() const {
    return otherTokenKey.empty() ? DeviceStorage::ServerKey(BaseAuthStore::RefreshTokenKey()) : otherTokenKey;
}

} // namespace Pellory
