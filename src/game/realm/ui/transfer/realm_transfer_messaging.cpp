/*
 * Binds the texts of the world transfer popups to string keys and registers their type.
 * ViewCitiesPopulator holds this asset in its "messaging" field. When the player asks for a
 * transfer, it shows the texts for the first rule that isn't met, or the confirmation if all are
 * met. The restart texts follow once the move has succeeded.
 */
#include "game/realm/ui/transfer/realm_transfer_messaging.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void RealmTransferMessaging::Describe(Fields<RealmTransferMessaging>& fields) {
    // Each key repeats the name of its member, but nothing ties the two together: renaming a
    // member leaves the key as it is, and a new text needs its own entry here. The entries keep
    // the order of the members in the header, which makes a gap easy to spot.
    fields.Add("confirmationTitle", &RealmTransferMessaging::confirmationTitle)
        .Add("confirmationSubTitle", &RealmTransferMessaging::confirmationSubTitle)
        .Add("confirmationText", &RealmTransferMessaging::confirmationText)
        .Add("confirmationCancelText", &RealmTransferMessaging::confirmationCancelText)
        .Add("marchInRealmTitle", &RealmTransferMessaging::marchInRealmTitle)
        .Add("marchInRealmText", &RealmTransferMessaging::marchInRealmText)
        .Add("marchInRealmConfirmText", &RealmTransferMessaging::marchInRealmConfirmText)
        .Add("marchInRealmCancelText", &RealmTransferMessaging::marchInRealmCancelText)
        .Add("crewLeaderTitle", &RealmTransferMessaging::crewLeaderTitle)
        .Add("crewLeaderText", &RealmTransferMessaging::crewLeaderText)
        .Add("crewLeaderConfirmText", &RealmTransferMessaging::crewLeaderConfirmText)
        .Add("crewLeaderCancelText", &RealmTransferMessaging::crewLeaderCancelText)
        .Add("overMightRequirementTitle", &RealmTransferMessaging::overMightRequirementTitle)
        .Add("overMightRequirementText", &RealmTransferMessaging::overMightRequirementText)
        .Add("overMightRequirementConfirmText", &RealmTransferMessaging::overMightRequirementConfirmText)
        .Add("overMightRequirementCancelText", &RealmTransferMessaging::overMightRequirementCancelText)
        .Add("inCooldownTitle", &RealmTransferMessaging::inCooldownTitle)
        .Add("inCooldownText", &RealmTransferMessaging::inCooldownText)
        .Add("inCooldownConfirmText", &RealmTransferMessaging::inCooldownConfirmText)
        .Add("inCooldownCancelText", &RealmTransferMessaging::inCooldownCancelText)
        .Add("notEnoughItemsTitle", &RealmTransferMessaging::notEnoughItemsTitle)
        .Add("notEnoughItemsText", &RealmTransferMessaging::notEnoughItemsText)
        .Add("notEnoughItemsConfirmText", &RealmTransferMessaging::notEnoughItemsConfirmText)
        .Add("notEnoughItemsCancelText", &RealmTransferMessaging::notEnoughItemsCancelText)
        .Add("restartTitle", &RealmTransferMessaging::restartTitle)
        .Add("restartMessage", &RealmTransferMessaging::restartMessage);
}

// As an object at namespace scope, this is constructed without a call from any other code.
const Registration realmTransferMessaging([](TypeRegistry& types) { types.Add<RealmTransferMessaging>(); });

} // namespace Pellory
