#include "game/core/stores/auth_store.h"

#include "app/base_application.h"
#include "app/stores/base_records.h"
#include "net/remote_client_configuration.h"
#include "platform/storage/device_storage.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

const RemoteClientConfiguration& Server() {
    return *BaseApplication::Instance().ServerConfiguration();
}

/// Set once the server on the usual port, which is still named by its host alone, has accepted a login.
std::string OwnershipKey() {
    return Server().appServerDomain + "_port";
}

bool IsNamedByHost() {
    return Server().refreshTokenPrefix == Server().appServerDomain;
}

/// Empty unless it may be this server's.
std::string SharedLogin() {
    const bool mayBeOurs = Server().refreshTokenPrefix == Server().AppServerAddress() && !IsNamedByHost() &&
                           !DeviceStorage::Secrets().Contains(OwnershipKey());
    return mayBeOurs ? SecureKeyValueStorage().GetString(Server().appServerDomain + "_refresh_token", "") : "";
}

} // namespace

void AuthStore::OnConstructed() {
    BaseAuthStore::OnConstructed();
    if (!RefreshToken())
        SetRefreshToken(SharedLogin());
}

bool AuthStore::ProcessLoginPacket(const BaseLoginPacket& packet) {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    if (!packet.accessToken.empty() && IsNamedByHost())
        secrets.Set(OwnershipKey(), Server().appServerSecurePort);
    else if (!packet.accessToken.empty() && RefreshToken() && *RefreshToken() == SharedLogin())
        secrets.Rename(Server().appServerDomain + "_", Server().refreshTokenPrefix + "_");
    return BaseAuthStore::ProcessLoginPacket(packet);
}

std::string AuthStore::RefreshTokenKey() const {
    const std::string& prefix = Server().refreshTokenPrefix;
    return prefix.empty() ? BaseAuthStore::RefreshTokenKey() : Format("{0}_refresh_token", prefix);
}

} // namespace Pellory
