#include "game/hud/ui/attack_warning_popup_populator.h"

#include "runtime/fields.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void AttackWarningPopupPopulator::AddCallbacks() {
    AddCallback("on_incoming_march", &AttackWarningPopupPopulator::OnIncomingMarch);
    AddCallback("on_defense", &AttackWarningPopupPopulator::OnDefense);
}

void AttackWarningPopupPopulator::Leave(const ViewLayerPair& next) {
    DismissView();
    ViewManager::Instance().PresentView(next);
}

void AttackWarningPopupPopulator::Describe(Fields<AttackWarningPopupPopulator>& fields) {
    fields.Inherit<ViewWidgetPopulator>()
        .Add("incomingMarch", &AttackWarningPopupPopulator::incomingMarchViewPair)
        .Add("defense", &AttackWarningPopupPopulator::defenseViewPair);
}

} // namespace Pellory
