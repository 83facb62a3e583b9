/*
 * Binds names in the settings data to the members of `AllyDisplaySetting` and registers the type,
 * so that data can replace the default texts.
 */
#include "game/groups/ui/allies/ally_display_setting.h"

#include "engine/data/type_registry.h"
#include "runtime/fields.h"

namespace Pellory {

void AllyDisplaySetting::Describe(Fields<AllyDisplaySetting>& fields) {
    using Self = AllyDisplaySetting;
    // The strings are the names that the data uses. Changing one cuts the member off from existing
    // data, while renaming only the member doesn't. A new text needs an entry here before data can
    // set it.
    fields.Add("alertViewPair", &Self::alertViewPair)
        .Add("resourceCollectSuccess", &Self::resourceCollectSuccess)
        .Add("zeroMaxCostSearchError", &Self::zeroMaxCostSearchError)
        .Add("minCostGreaterThanMaxCostSearchError", &Self::minCostGreaterThanMaxCostSearchError)
        .Add("buySuccessMessageFormat", &Self::buySuccessMessageFormat)
        .Add("buySuccessAtReducedCostTitle", &Self::buySuccessAtReducedCostTitle)
        .Add("buySuccessAtReducedCostMessageFormat", &Self::buySuccessAtReducedCostMessageFormat)
        .Add("confirmBuyAtNewPriceTitle", &Self::confirmBuyAtNewPriceTitle)
        .Add("confirmBuyAtNewPriceMessageFormat", &Self::confirmBuyAtNewPriceMessageFormat)
        .Add("confirmBuyAtNewPriceButtonText", &Self::confirmBuyAtNewPriceButtonText)
        .Add("confirmDropTitle", &Self::confirmDropTitle)
        .Add("confirmDropMessageFormat", &Self::confirmDropMessageFormat)
        .Add("confirmDropButtonText", &Self::confirmDropButtonText)
        .Add("dropSuccessMessageFormat", &Self::dropSuccessMessageFormat);
}

const Registration allyDisplaySetting([](TypeRegistry& types) { types.Add<AllyDisplaySetting>(); });

} // namespace Pellory
