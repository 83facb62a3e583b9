#include "game/heroes/ui/razeze_help_populator.h"

#include "game/common/ui/view_presentor_utility.h"
#include "runtime/fields.h"

namespace Pellory {

void RazezeHelpPopulator::OnConfirm() {
    ViewPresentorUtility::PresentViewInFront(storeDialog);
}

void RazezeHelpPopulator::Describe(Fields<RazezeHelpPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>().Add("storeDialog", &RazezeHelpPopulator::storeDialog);
}

} // namespace Pellory
