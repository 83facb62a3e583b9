#include "game/common/ui/confirmation_popup_controller.h"
#include "game/inventory/model/counter_unit_consumption.h"
#include "game/realm/model/calls/world_service.h"
#include "game/realm/model/realm_store.h"

namespace Pellory {
namespace {

const LocalizedString replaceShieldTitle("Existing Do Not Disturb");
const LocalizedString replaceShieldMessage("Applying a new Do Not Disturb will replace the existing one. Continue?");
const LocalizedString confirmText("OK");
const LocalizedString cancelText("Cancel");

} // namespace

void WorldService::UseShield(int shieldCounterUnitId, Success onSuccess, Failure onFailure) {
    const Ref<Site> site = RealmStore::Instance().UserCitySite();
    // The call needs the coordinates of the player's home.
    if (!site) {
        AbstractCounterUnitConsumptionController::Refuse(onFailure);
        return;
    }
    const Ref<UserCity> city = RealmStore::Instance().GetUserCity();
    // For the server, a shield is a spell. The server refuses it if the present shield has changed in the meantime.
    const DictionaryRef clientState{{"shield_expiry_time", city->shieldExpiryTime}};
    const auto raiseShield = [=] {
        WorldAPI::ApplyInstantSpell(shieldCounterUnitId, site->x, site->y, clientState, onSuccess, onFailure,
                                    /*retry=*/false);
    };
    const bool hasShield = !city->ShieldExpired();
    if (!hasShield)
        raiseShield();
    else
        ConfirmationPopupController::Instance().Show(replaceShieldTitle, replaceShieldMessage, raiseShield, confirmText,
                                                     cancelText);
}

} // namespace Pellory
