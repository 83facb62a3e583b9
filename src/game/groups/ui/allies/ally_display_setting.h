#pragma once

#include "engine/assets/asset.h"
#include "foundation/localization/localized_string.h"
#include "ui/views/view_layer_pair.h"

namespace Pellory {

/// The texts of the screens about allies. `data/settings/ally_display.xml` can change them. In texts about one ally,
/// {0} is the name of the ally, {1} the name of the player who offers it, {2} an amount, and {3} the name of the
/// resource that allies cost.
struct AllyDisplaySetting : Asset {
    ViewLayerPair alertViewPair;

    LocalizedString resourceCollectSuccess = "{0} collected!";
    LocalizedString zeroMaxCostSearchError = "There's no such thing as a free ally";
    LocalizedString minCostGreaterThanMaxCostSearchError = "Min value should be less than max value";

    LocalizedString buySuccessMessageFormat = "{0} is now your ally";
    LocalizedString buySuccessAtReducedCostTitle = "Success";
    LocalizedString buySuccessAtReducedCostMessageFormat =
        "Due to lack of interest you hired {0} at a reduced price of {2} {3}";
    LocalizedString confirmBuyAtNewPriceTitle = "Hire ally?";
    LocalizedString confirmBuyAtNewPriceMessageFormat =
        "{0} was recently hired by another player. Their new listed price is {2} {3}.\n\nWould you still like to hire "
        "them?";
    LocalizedString confirmBuyAtNewPriceButtonText = "Hire";

    LocalizedString confirmDropTitle = "Drop ally?";
    LocalizedString confirmDropMessageFormat = "Are you sure you want to drop {0} for {2} {3}?";
    LocalizedString confirmDropButtonText = "Drop";
    LocalizedString dropSuccessMessageFormat = "{0} is no longer your ally";

    static void Describe(Fields<AllyDisplaySetting>& fields);
};

} // namespace Pellory
