#include "ui/assets/asset_registration.h"

#include "engine/data/type_registry.h"
#include "ui/assets/address_reference_asset.h"
#include "ui/assets/addressable_mapping.h"
#include "ui/assets/addressable_widget_asset_provider.h"
#include "ui/assets/asset_variant_config.h"
#include "ui/assets/release_instance_on_destroy.h"

namespace Nuvo {

void RegisterAssetTypes(TypeRegistry& registry) {
    registry.Add<AddressReferenceAsset>().Add<AddressableMapping>().Add<AssetVariantConfig>();
    registry.Add<AddressableWidgetAssetProvider>().Add<ReleaseInstanceOnDestroy>();
}

} // namespace Nuvo
