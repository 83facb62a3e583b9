#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Nuvo {

/// Which label picks the resolution of an asset, by the width of the screen.
struct AssetVariantConfig : Asset {
    struct AssetVariantBucket {
        float minimumScreenWidth = 0;
        std::string assetVariant;

        static void Describe(Fields<AssetVariantBucket>& fields);
    };

    std::string defaultAssetVariant;
    std::vector<AssetVariantBucket> assetVariantBuckets;

    /// Of the widest bucket that fits, and the last among equals.
    std::string VariantFor(float screenWidth) const;

    static void Describe(Fields<AssetVariantConfig>& fields);
};

} // namespace Nuvo
