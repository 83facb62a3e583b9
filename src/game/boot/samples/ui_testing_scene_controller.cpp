#include "engine/data/type_registry.h"
#include "foundation/singletons/singleton_behaviour.h"
#include "game/common/badges/badge_controller.h"
#include "game/core/api/api_status_manager.h"
#include "ui/utility/sprite_atlas_loader.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {
namespace {

/// Creates the few objects of the game that views need, for a scene that only shows previews of views.
class UITestingSceneController final : public SingletonBehaviour<UITestingSceneController> {
protected:
    void OnCreate() override;
    void OnStart() override;
};

} // namespace

void UITestingSceneController::OnCreate() {
    BadgeController::BadgeDriverDataSourcesAvailable = !AbstractWidgetPopulator::useDesignerData;
}

void UITestingSceneController::OnStart() {
    New<APIStatusManager>();
    if (SpriteAtlasLoader* loader = SpriteAtlasLoader::TryInstance())
        loader->OnAssetSystemInitialized();
}

const Registration uiTestingSceneController([](TypeRegistry& types) { types.Add<UITestingSceneController>(); });

} // namespace Pellory
