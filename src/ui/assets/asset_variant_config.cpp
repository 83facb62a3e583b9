#include "ui/assets/asset_variant_config.h"

#include "runtime/fields.h"

namespace Nuvo {

void AssetVariantConfig::AssetVariantBucket::Describe(Fields<AssetVariantBucket>& fields) {
    fields.Add("minimumScreenWidth", &AssetVariantBucket::minimumScreenWidth)
        .Add("assetVariant", &AssetVariantBucket::assetVariant);
}

std::string AssetVariantConfig::VariantFor(float screenWidth) const {
    AssetVariantBucket best{0, defaultAssetVariant};
    for (const AssetVariantBucket& bucket : assetVariantBuckets) {
        if (screenWidth >= bucket.minimumScreenWidth && best.minimumScreenWidth <= bucket.minimumScreenWidth)
            best = bucket;
    }
    return best.assetVariant;
}

void AssetVariantConfig::Describe(Fields<AssetVariantConfig>& fields) {
    fields.Add("defaultAssetVariant", &AssetVariantConfig::defaultAssetVariant)
        .Add("assetVariantBuckets", &AssetVariantConfig::assetVariantBuckets);
}

} // namespace Nuvo
