/*
 * Picks the hash of the asset build from three sources, where the first usable one wins. A missing
 * store, a missing configuration and an empty version all lead to the shipped hash, so the result
 * is never empty.
 */
#include "game/core/addressables_utility.h"

#include "game/core/records/pellory_config.h"
#include "game/core/stores/config_store.h"

namespace Pellory {
namespace {

constexpr const char* shippedGitHash = "0000000000000000000000000000000000000001";

} // namespace

std::string AddressablesUtility::AddressablesGitHash() {
    if (const std::string& hashOverride = PelloryConfig::Instance().addressablesGitHashOverride; !hashOverride.empty())
        return hashOverride;
    const ConfigStore* store = ConfigStore::TryInstance();
    const Ref<AssetResolutionConfig> serversChoice = store ? store->GetAssetResolutionConfig() : nullptr;
    return serversChoice && !serversChoice->version.empty() ? serversChoice->version : shippedGitHash;
}

} // namespace Pellory
