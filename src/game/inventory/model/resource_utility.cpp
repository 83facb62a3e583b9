/*
 * Turns resource types and costs into keys, names and texts for screens. Names and asset names
 * both come from the reward details through `DetailOf`, and the cost texts build on these names.
 */
#include "game/inventory/model/resource_utility.h"

#include "foundation/localization/localization_utility.h"
#include "foundation/localization/localized_string.h"
#include "game/common/rewards/reward_service.h"
#include "runtime/text.h"

#include <algorithm>
#include <array>

namespace Pellory {
namespace {

const LocalizedString AMOUNT_FORMAT("{0} {1}");

// A type without details gives a default `Detail` instead of an error, so callers needn't check
// for it.
Reward::Detail DetailOf(int type) {
    return RewardService::GetRewardTypeDetailFactory(RewardType::RESOURCE).GetDetail(type).value_or(Reward::Detail());
}

} // namespace

std::string ResourceUtility::GetWidgetDataKey(ResourceType type) {
    return ToLower(EnumName(type));
}

std::string ResourceUtility::GetResourceName(int type) {
    return DetailOf(type).name;
}

std::string ResourceUtility::GetResourceAssetName(int type) {
    return DetailOf(type).assetName;
}

// For the amounts 0, 30, 30 and 5, the first 30 is at index 1, so the result is type 2 with 30. If
// all amounts are 0, the result is type 1 with 0.
std::pair<ResourceType, int> ResourceUtility::GetResourceTypeAndCost(int res1, int res2, int res3, int res4) {
    const std::array amounts{res1, res2, res3, res4};
    const auto largest = std::ranges::max_element(amounts);
    // Resource types begin at 1.
    return {static_cast<ResourceType>(largest - amounts.begin() + 1), *largest};
}

std::string ResourceUtility::GetResourceCostFormatted(const Dictionary<ResourceType, int>& cost) {
    std::vector<std::string> amountTexts;
    for (const auto& [type, amount] : cost) {
        // Amounts of 0 are left out, so a cost that consists only of zeros also ends up as "None".
        if (amount != 0)
            amountTexts.push_back(
                FormatAmount(type, LocalizationUtility::FormatDecimal(amount, /*shortenDecimal=*/true)));
    }
    return amountTexts.empty() ? "None" : Join(amountTexts, ", ");
}

std::string ResourceUtility::FormatAmount(ResourceType type, const std::string& amount) {
    return Format(AMOUNT_FORMAT, amount, GetResourceName(type));
}

} // namespace Pellory
