#include "game/boot/startup/former_name.h"

#include "app/base_application.h"
#include "app/launch_settings.h"
#include "game/core/tables/tech_tree_store.h"
#include "net/remote_client_configuration.h"
#include "platform/storage/device_storage.h"
#include "platform/storage/secret_vault.h"

namespace Pellory {
namespace {

void Move(const std::string& former, const std::filesystem::path& path) {
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored))
        std::filesystem::rename(DeviceStorage::DataFolder() / former, path, ignored);
}

} // namespace

void CarryOverFormerName() {
    const Ref<RemoteClientConfiguration> server = BaseApplication::Instance().ServerConfiguration();
    const std::string& name = server->refreshTokenPrefix;
    const std::string& ownName = LaunchSettings::formerServerName;
    KeyValueStore& secrets = DeviceStorage::Secrets();
    for (const std::string& former :
         ownName.empty() ? std::vector{server->formerName + "_"} : std::vector{ownName + "@_", ownName + "_"}) {
        secrets.Rename(former, name + "_");
        secrets.Rename(SecretVault::NameOfOther(former), SecretVault::NameOfOther(name + "_"));
    }
    if (ownName.empty())
        return;
    secrets.Rename("apple_identity", name + "_apple_identity");
    DeviceStorage::Preferences().Rename(ownName + ":", name + ":");
    Move("TechTreeStore-" + ownName, TechTreeStore::PatchedTechTreePath());
    Move("app_store_orders.json", DeviceStorage::DataFolder() / DeviceStorage::ServerKey("app_store_orders.json"));
}

} // namespace Pellory
