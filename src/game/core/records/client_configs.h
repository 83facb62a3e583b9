#pragma once

#include "runtime/fields_fwd.h"
#include "runtime/hash_set.h"

namespace Pellory {

/// The server's settings for this kind of device.
struct DeviceConfig : Object {
    bool isLowMemoryDevice = true;
    bool unloadScenes = false;
    HashSet<std::string> metricsErrorKeyBlacklist;

    bool IsLowMemoryDevice() const { return isLowMemoryDevice; }
    bool ShouldUnloadScenes() const { return unloadScenes; }
    /// Whether the client may report errors with this key.
    bool IsMetricsErrorKeyValid(std::string_view key) const { return !metricsErrorKeyBlacklist.Contains(key); }

    static void Describe(Fields<DeviceConfig>& fields);
};

struct UserConfig : Object {
    bool assetDownloadMetricsEnabled = false;
    /// In seconds.
    float assetDownloadBundleMetricsInterval = 5;

    static void Describe(Fields<UserConfig>& fields);
};

/// Which build of the assets the server wants the client to use.
struct AssetResolutionConfig : Object {
    std::string version;
    bool skipCdn = false;

    static void Describe(Fields<AssetResolutionConfig>& fields);
};

} // namespace Pellory
