#include "app/stores/base_auth_store.h"

#include "app/base_application.h"
#include "app/stores/base_records.h"
#include "observation/observer_controller.h"

namespace Nuvo {

void BaseAuthStore::OnConstructed() {
    if (std::string token = persistentKeyValueStorage.GetString(RefreshTokenKey(), ""); !token.empty())
        refreshToken = std::move(token);
    else
        AdoptTokenFromPreferences();
}

// An earlier installation kept the token in the clear.
void BaseAuthStore::AdoptTokenFromPreferences() {
    PreferencesKeyValueStorage preferences;
    SetRefreshToken(preferences.GetString(RefreshTokenKey(), ""));
    preferences.DeleteKey(RefreshTokenKey());
}

void BaseAuthStore::SetRefreshToken(const std::string& token) {
    if (token.empty() || token == refreshToken)
        return;
    persistentKeyValueStorage.SetString(RefreshTokenKey(), token);
    refreshToken = token;
}

bool BaseAuthStore::ProcessLoginPacket(const BaseLoginPacket& packet) {
    SetRefreshToken(packet.refreshToken);
    isLoggedIn = !packet.accessToken.empty();
    if (!isLoggedIn)
        return false;
    accessToken = packet.accessToken;
    BaseApplication::Instance().GetObserverController().StartLateObservation();
    return true;
}

} // namespace Nuvo
