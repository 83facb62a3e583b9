/*
 * Checks that a view exists, switches the populators to sample data and loads a scene in which the
 * view is then presented.
 */
#include "game/common/ui/view_preview.h"

#include "engine/assets/assets.h"
#include "engine/scene/scene_manager.h"
#include "game/common/pellory_view_constants.h"
#include "ui/views/view_controller.h"
#include "ui/views/view_manager.h"
#include "ui/widgets/abstract_widget_populator.h"

namespace Pellory {

void ViewPreview::Open(const std::string& address) {
    if (!Assets::Find<ViewController>(address))
        throw ArgumentError("There is no view at " + address);

    // Set before the scene loads, because `ViewWidgetPopulator::OnCreate` already reads it.
    AbstractWidgetPopulator::useDesignerData = true;
    SceneManager::LoadScene("ViewPreview")->Then([address] {
        ViewManager::Instance().PresentView(address, PelloryViewConstants::LayerDialog());
    });
}

} // namespace Pellory
