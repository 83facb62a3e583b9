/*
 * Ties the snake_case keys of three server configurations to the fields that hold them.
 */
#include "game/core/records/client_configs.h"

#include "runtime/fields.h"

namespace Pellory {

void DeviceConfig::Describe(Fields<DeviceConfig>& fields) {
    // The blacklist names the keys that are refused, so while it is empty, IsMetricsErrorKeyValid
    // accepts every key.
    fields.Add("is_low_memory_device", &DeviceConfig::isLowMemoryDevice)
        .Add("unload_scenes", &DeviceConfig::unloadScenes)
        .Add("metrics_error_key_blacklist", &DeviceConfig::metricsErrorKeyBlacklist);
}

void UserConfig::Describe(Fields<UserConfig>& fields) {
    fields.Add("asset_download_metrics_enabled", &UserConfig::assetDownloadMetricsEnabled)
        .Add("asset_download_bundle_metrics_interval", &UserConfig::assetDownloadBundleMetricsInterval);
}

void AssetResolutionConfig::Describe(Fields<AssetResolutionConfig>& fields) {
    fields.Add("version", &AssetResolutionConfig::version).Add("skip_cdn", &AssetResolutionConfig::skipCdn);
}

} // namespace Pellory
