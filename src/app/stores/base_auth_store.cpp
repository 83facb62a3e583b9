#include "app/stores/base_auth_store.h"

#include "app/base_application.h"
#include "app/stores/base_records.h"
#include "observation/observer_controller.h"

namespace Nuvo {

void BaseAuthStore::UseStoredToken(const std::string& key) {
    // Moves the token from the preferences, where earlier versions of the game stored it, to the protected storage.
    PreferencesKeyValueStorage preferences;
    if (preferences.HasKey(key) && !persistentKeyValueStorage.HasKey(key))
        persistentKeyValueStorage.SetString(key, preferences.GetString(key));
    preferences.DeleteKey(key);
    if (std::string token = persistentKeyValueStorage.GetString(key, ""); !token.empty())
        refreshToken = std::move(token);
}

void BaseAuthStore::SetRefreshToken(const std::string& token) {
    if (token.empty())
        return;
    persistentKeyValueStorage.SetString(RefreshTokenKey(), token);
    refreshToken = token;
}

bool BaseAuthStore::ProcessLoginPacket(const BaseLoginPacket& packet) {
    // This keeps the old token if the packet has none.
    SetRefreshToken(packet.refreshToken);
    isLoggedIn = !packet.accessToken.empty();
    if (!isLoggedIn)
        return false;
    accessToken = packet.accessToken;
    // Begins the observations that need a login.
    BaseApplication::Instance().GetObserverController().StartLateObservation();
    return true;
}

} // namespace Nuvo
