#include "game/boot/samples/ui_testing_scene_controller.h"

#include "game/common/badges/badge_controller.h"
#include "game/core/api/api_status_manager.h"
#include "ui/utility/sprite_atlas_loader.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {

void UITestingSceneController::OnCreate() {
    BadgeController::BadgeDriverDataSourcesAvailable = !AbstractWidgetPopulator::useDesignerData;
}

void UITestingSceneController::OnStart() {
    New<APIStatusManager>();
    if (SpriteAtlasLoader* loader = SpriteAtlasLoader::TryInstance())
        loader->OnAssetSystemInitialized();
}

} // namespace Pellory
