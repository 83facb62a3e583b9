/*
 * Groups the texts by popup. ViewCitiesPopulator picks the group and fills in the values that are
 * known only at that moment.
 */
#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"

namespace Pellory {

/// The texts of the popups that appear when the player moves their home to another world.
struct RealmTransferMessaging : Asset {
    LocalizedString confirmationTitle;
    // Goes through Format with the name of the target world, and takes the place of the popup's
    // message.
    LocalizedString confirmationSubTitle;
    // The label of the button that confirms the move, not the message.
    LocalizedString confirmationText;
    LocalizedString confirmationCancelText;

    LocalizedString marchInRealmTitle;
    LocalizedString marchInRealmText;
    LocalizedString marchInRealmConfirmText;
    LocalizedString marchInRealmCancelText;

    LocalizedString crewLeaderTitle;
    LocalizedString crewLeaderText;
    LocalizedString crewLeaderConfirmText;
    LocalizedString crewLeaderCancelText;

    LocalizedString overMightRequirementTitle;
    LocalizedString overMightRequirementText;
    LocalizedString overMightRequirementConfirmText;
    LocalizedString overMightRequirementCancelText;

    LocalizedString inCooldownTitle;
    // Goes through Format with the time left for the item that the player chose.
    LocalizedString inCooldownText;
    LocalizedString inCooldownConfirmText;
    LocalizedString inCooldownCancelText;

    LocalizedString notEnoughItemsTitle;
    LocalizedString notEnoughItemsText;
    LocalizedString notEnoughItemsConfirmText;
    LocalizedString notEnoughItemsCancelText;

    // Shown after the move has succeeded. The label of the button that restarts the game isn't
    // part of this asset.
    LocalizedString restartTitle;
    LocalizedString restartMessage;

    static void Describe(Fields<RealmTransferMessaging>& fields);
};

} // namespace Pellory
