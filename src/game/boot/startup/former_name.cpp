#include "game/boot/startup/former_name.h"

#include "app/base_application.h"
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

void CarryOverFrom(const std::string& formerName) {
    const std::string& name = BaseApplication::Instance().ServerConfiguration()->refreshTokenPrefix;
    KeyValueStore& secrets = DeviceStorage::Secrets();
    for (const std::string& former : {formerName + "@_", formerName + "_"}) {
        secrets.Rename(former, name + "_");
        secrets.Rename(SecretVault::NameOfOther(former), SecretVault::NameOfOther(name + "_"));
    }
    secrets.Rename("apple_identity", name + "_apple_identity");
    DeviceStorage::Preferences().Rename(formerName + ":", name + ":");
    Move("TechTreeStore-" + formerName, TechTreeStore::PatchedTechTreePath());
    Move("app_store_orders.json", DeviceStorage::DataFolder() / DeviceStorage::ServerKey("app_store_orders.json"));
}

} // namespace Pellory
