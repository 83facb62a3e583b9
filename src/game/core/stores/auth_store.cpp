#include "game/core/stores/auth_store.h"

#include "app/base_application.h"
#include "app/stores/base_records.h"
#include "net/remote_client_configuration.h"
#include "platform/device/device.h"
#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"
#include "runtime/format.h"

namespace Pellory {
namespace {

constexpr const char* tokenKind = "refresh_token";
/// All that is kept under a server's name. The token comes last, since a server that has one tries no other name.
constexpr const char* kinds[] = {"device_identifier", "android_id", tokenKind};

const RemoteClientConfiguration& Server() {
    return *BaseApplication::Instance().ServerConfiguration();
}

std::string KeyOf(const std::string& name, const char* kind) {
    return Format("{0}_{1}", name, kind);
}

bool IsKept(const std::string& name, const char* kind) {
    return DeviceStorage::Secrets().Contains(KeyOf(name, kind));
}

} // namespace

void AuthStore::OnConstructed() {
    BaseAuthStore::OnConstructed();
    if (!RefreshToken())
        TryFormerLogin();
}

void AuthStore::TryFormerLogin() {
    const std::string& own = Server().formerTokenPrefix;
    const std::string& host = Server().appServerDomain;
    UseTokenOf(KeyOf(own, tokenKind));
    if (std::ranges::any_of(kinds, [&](const char* kind) { return IsKept(own, kind); })) {
        formerName = own;
        Device::Current().identifierAudience = own;
    } else if (own == Server().AppServerAddress() && !IsKept(host, "port")) {
        // All servers on a host once shared its name, until the one on the usual port noted that it was its own.
        UseTokenOf(KeyOf(host, tokenKind));
        formerName = RefreshToken() ? host : "";
    }
}

bool AuthStore::TryOtherLogin() {
    const std::string key = SecretVault::NameOfOther(RefreshTokenKey());
    if (overrideLogin || !DeviceStorage::Secrets().Contains(key))
        return false;
    formerName.clear();
    otherTokenKey = key;
    UseTokenOf(key);
    return true;
}

bool AuthStore::IsLoginBorrowed() const {
    return !formerName.empty() && formerName != Server().formerTokenPrefix;
}

void AuthStore::DropRefreshToken() {
    if (IsLoginBorrowed())
        formerName.clear();
    BaseAuthStore::DropRefreshToken();
}

bool AuthStore::ProcessLoginPacket(const BaseLoginPacket& packet) {
    if (!packet.accessToken.empty() && !formerName.empty())
        KeepFormerLogin();
    return BaseAuthStore::ProcessLoginPacket(packet);
}

void AuthStore::KeepFormerLogin() {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    const std::string& name = Server().refreshTokenPrefix;
    for (const char* kind : kinds) {
        if (IsKept(formerName, kind))
            secrets.Set(KeyOf(name, kind), secrets.Get(KeyOf(formerName, kind)));
    }
    Device::Current().identifierAudience = name;
    SetRefreshToken(RefreshToken().value_or(""));
    // Or another's file could name it. What is borrowed is left for whoever it belongs to.
    for (const char* kind : kinds) {
        if (!IsLoginBorrowed())
            secrets.Remove(KeyOf(formerName, kind));
    }
    formerName.clear();
}

std::string AuthStore::RefreshTokenKey() const {
    if (!otherTokenKey.empty())
        return otherTokenKey;
    const std::string& prefix = Server().refreshTokenPrefix;
    return prefix.empty() ? BaseAuthStore::RefreshTokenKey() : KeyOf(prefix, tokenKind);
}

} // namespace Pellory
