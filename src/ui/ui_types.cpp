#include "ui/ui_types.h"

#include "foundation/foundation_types.h"
#include "ui/assets/asset_types.h"

namespace Nuvo {

void RegisterUiTypes(TypeRegistry& registry) {
    RegisterFoundationTypes(registry);
    RegisterAssetTypes(registry);
}

} // namespace Nuvo
