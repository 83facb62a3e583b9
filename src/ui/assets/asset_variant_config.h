#pragma once

#include "engine/assets/asset.h"
#include "runtime/fields_fwd.h"

#include <vector>

namespace Nuvo {

/// Determines which variant of an asset is loaded, according to the width of the screen. An asset that belongs to a
/// variant has the variant's name, such as "xxhdpi", as a label.
struct AssetVariantConfig : Asset {
    struct AssetVariantBucket {
        float minimumScreenWidth = 0;
        std::string assetVariant;

        static void Describe(Fields<AssetVariantBucket>& fields);
    };

    std::string defaultAssetVariant;
    std::vector<AssetVariantBucket> assetVariantBuckets;

    /// Returns the variant with the greatest minimum width that doesn't exceed the screen's width. If several have the
    /// same minimum width, the last one counts. If there is none, returns the default variant.
    std::string VariantFor(float screenWidth) const;

    static void Describe(Fields<AssetVariantConfig>& fields);
};

} // namespace Nuvo
