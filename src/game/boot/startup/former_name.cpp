/*
 * Moves saved logins, preferences and files from their former names to those of the current
 * server. Without a former embedded name, only the logins are renamed, from the server's own
 * former storage name. Otherwise the logins, the preferences and two files follow.
 */
#include "game/boot/startup/former_name.h"

#include "app/base_application.h"
#include "app/launch_settings.h"
#include "game/core/tables/tech_tree_store.h"
#include "net/remote_client_configuration.h"
#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {
namespace {

// An existing file at `path` wins, because `rename` could otherwise replace it with the older one.
// If there is no former file, the rename fails, and the error code absorbs this instead of an
// exception.
void MoveUnlessPresent(const std::string& formerFileName, const std::filesystem::path& path) {
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored))
        std::filesystem::rename(DeviceStorage::DataFolder() / formerFileName, path, ignored);
}

// Both prefixes go through `NameOfNextValue`, so the second login keeps matching the first one
// under the new name.
void RenameLogins(const std::string& formerPrefix, const std::string& newPrefix) {
    KeyValueStore& secrets = DeviceStorage::Secrets();
    secrets.ReplaceKeyPrefix(formerPrefix, newPrefix);
    // There can be a second login for the same server, whose key begins in another way.
    secrets.ReplaceKeyPrefix(SecretVault::NameOfNextValue(formerPrefix), SecretVault::NameOfNextValue(newPrefix));
}

} // namespace

void RenameDataOfEarlierBuilds() {
    const Ref<RemoteClientConfiguration> server = BaseApplication::Instance().ServerConfiguration();
    const std::string& serverName = server->StorageName();
    const std::string& formerEmbeddedName = LaunchSettings::formerServerName;
    const bool usesEmbeddedServer = !formerEmbeddedName.empty();
    if (!usesEmbeddedServer)
        return RenameLogins(server->formerStorageName + "_", serverName + "_");

    // Some earlier builds stored the login under a key such as "name@_refresh_token", others as "name_refresh_token".
    RenameLogins(formerEmbeddedName + "@_", serverName + "_");
    RenameLogins(formerEmbeddedName + "_", serverName + "_");
    // The former key has no server name. For a server stored as "name", "apple_identity" becomes
    // "name_apple_identity", which no longer begins with the former prefix.
    DeviceStorage::Secrets().ReplaceKeyPrefix("apple_identity", serverName + "_apple_identity");
    DeviceStorage::Preferences().ReplaceKeyPrefix(formerEmbeddedName + ":", serverName + ":");
    MoveUnlessPresent("TechTreeStore-" + formerEmbeddedName, TechTreeStore::PatchedTechTreePath());
    // The former file name is the same for every server, so the new one comes from `ServerKey`.
    MoveUnlessPresent("app_store_orders.json",
                      DeviceStorage::DataFolder() / DeviceStorage::ServerKey("app_store_orders.json"));
}

} // namespace Pellory
