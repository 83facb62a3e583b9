#include "game/heroes/ui/razeze_help_populator.h"

#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void RazezeHelpPopulator::OnConfirm() {
    ViewManager::Instance().PresentView(storeDialog);
    ViewManager::Instance().DismissAllViewsAboveLayer(storeDialog.layerName);
}

void RazezeHelpPopulator::Describe(Fields<RazezeHelpPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("storeDialog", &RazezeHelpPopulator::storeDialog);
}

} // namespace Pellory
