#include "game/core/addressables_utility.h"

#include "game/core/records/pellory_config.h"
#include "game/core/stores/config_store.h"

namespace Pellory {
namespace {

constexpr const char* shippedGitHash = "0000000000000000000000000000000000000001";

} // namespace

std::string AddressablesUtility::AddressablesGitHash() {
    if (const std::string& chosen = PelloryConfig::Instance().addressablesGitHashOverride; !chosen.empty())
        return chosen;
    const ConfigStore* store = ConfigStore::TryInstance();
    const Ref<AssetResolutionConfig> wanted = store ? store->GetAssetResolutionConfig() : nullptr;
    return wanted && !wanted->version.empty() ? wanted->version : shippedGitHash;
}

} // namespace Pellory
