/*
 * Asks in a popup whether the player wants to go to the research that unlocks rallies, and opens
 * that view on confirmation. The callback holds its own copy of `researchList`, because it runs
 * after `Show` has returned.
 */
#include "game/realm/ui/rally/rally_locked_alert.h"

#include "foundation/localization/localized_string.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "ui/views/view_manager.h"

namespace Pellory {

void RallyLockedAlert::Show(const ViewLayerPair& researchList) {
    ConfirmationPopupController::Instance().Show(
        LocalizedString("Unlock Group Drama"),
        LocalizedString("You haven't unlocked Group Drama yet. Go to Pellory Academy to learn it!"),
        [researchList] { ViewManager::Instance().PresentView(researchList); }, LocalizedString("Go to Pellory Academy"),
        LocalizedString("Later"));
}

} // namespace Pellory
