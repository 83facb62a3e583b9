/*
 * Logs which type an instance lacks and then destroys it. The path must be read before that.
 */
#include "ui/widgets/abstract_widget_asset_provider.h"

#include "foundation/logging/logging.h"

namespace Nuvo {

void AbstractWidgetAssetProvider::Discard(SceneNode& instance, const std::type_info& missingType) {
    Logging::LogError("[WidgetAssetProvider]{0} - instance has no {1}", instance.Path(), ShortTypeName(missingType));
    instance.Destroy();
}

} // namespace Nuvo
