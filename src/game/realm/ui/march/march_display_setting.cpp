/*
 * Runs an action directly if the player has no active shield, and otherwise hands it to a
 * confirmation popup whose message depends on the kind of march.
 */
#include "game/realm/ui/march/march_display_setting.h"

#include "engine/data/type_registry.h"
#include "game/common/ui/confirmation_popup_controller.h"
#include "game/realm/model/realm_store.h"
#include "runtime/fields.h"

namespace Pellory {

void MarchDisplaySetting::ConfirmIfShieldBreak(const Completion<>& onConfirm, ShieldBreakType type) const {
    const Ref<UserCity> city = RealmStore::Instance().GetUserCity();
    // A city that isn't in the store counts as having no shield, so the action then runs without a
    // question.
    const bool hasShield = city && !city->ShieldExpired();
    if (hasShield) {
        // Only SCOUT and DEFEND are tested. Every other type gets the drama message, so a new type
        // needs its own branch here.
        const LocalizedString& message = type == ShieldBreakType::SCOUT    ? scoutMessage
                                         : type == ShieldBreakType::DEFEND ? defendMessage
                                                                           : dramaMessage;
        ConfirmationPopupController::Instance().Show(title, message, onConfirm, confirmText, LocalizedString("Cancel"),
                                                     {.isDestructive = true});
    } else if (onConfirm) {
        // Runs before this method returns, while the popup's answer comes later. Callers can't
        // rely on either order.
        onConfirm();
    }
}

void MarchDisplaySetting::Describe(Fields<MarchDisplaySetting>& fields) {
    fields.Add("title", &MarchDisplaySetting::title)
        .Add("dramaMessage", &MarchDisplaySetting::dramaMessage)
        .Add("defendMessage", &MarchDisplaySetting::defendMessage)
        .Add("scoutMessage", &MarchDisplaySetting::scoutMessage)
        .Add("confirmText", &MarchDisplaySetting::confirmText);
}

const Registration marchDisplaySetting([](TypeRegistry& types) { types.Add<MarchDisplaySetting>(); });

} // namespace Pellory
