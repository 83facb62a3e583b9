#include "game/boot/startup/former_name.h"

#include "app/base_application.h"
#include "app/launch_settings.h"
#include "game/core/tables/tech_tree_store.h"
#include "net/remote_client_configuration.h"
#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {
namespace {

void MoveUnlessPresent(const std::string& formerFileName, const std::filesystem::path& path) {
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored))
        std::filesystem::rename(DeviceStorage::DataFolder() / formerFileName, path, ignored);
}

} // namespace

void RenameDataOfEarlierBuilds() {
    const Ref<RemoteClientConfiguration> server = BaseApplication::Instance().ServerConfiguration();
    const std::string& serverName = server->refreshTokenPrefix;
    // Only the embedded server has this name. For other servers, this function only renames the login.
    const std::string& formerEmbeddedName = LaunchSettings::formerServerName;
    const bool isEmbeddedServer = !formerEmbeddedName.empty();
    // The earlier builds stored the login for the embedded server under one of two names.
    const std::vector<std::string> formerLoginKeys =
        isEmbeddedServer ? std::vector{formerEmbeddedName + "@_", formerEmbeddedName + "_"}
                         : std::vector{server->formerName + "_"};
    // `Rename` replaces a prefix, which several keys can have. A second login for the same server was stored under the
    // `NameOfNextValue` of the first.
    KeyValueStore& secrets = DeviceStorage::Secrets();
    for (const std::string& formerKey : formerLoginKeys) {
        secrets.Rename(formerKey, serverName + "_");
        secrets.Rename(SecretVault::NameOfNextValue(formerKey), SecretVault::NameOfNextValue(serverName + "_"));
    }
    if (!isEmbeddedServer)
        return;
    secrets.Rename("apple_identity", serverName + "_apple_identity");
    DeviceStorage::Preferences().Rename(formerEmbeddedName + ":", serverName + ":");
    MoveUnlessPresent("TechTreeStore-" + formerEmbeddedName, TechTreeStore::PatchedTechTreePath());
    MoveUnlessPresent("app_store_orders.json",
                      DeviceStorage::DataFolder() / DeviceStorage::ServerKey("app_store_orders.json"));
}

} // namespace Pellory
