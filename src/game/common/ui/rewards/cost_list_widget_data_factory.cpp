#include "game/common/ui/rewards/cost_list_widget_data_factory.h"

#include "foundation/localization/localization_utility.h"
#include "game/common/records/cost.h"
#include "game/common/rewards/cloneable_reward_extensions.h"
#include "game/store/model/product_reward_utils.h"

namespace Pellory {
namespace {

/// Returns a single entry, without an icon.
ListRef SingleEntry(Value amount, bool free) {
    return {DictionaryRef{{"amount", std::move(amount)},
                          {"icon", nullptr},
                          {"free", free},
                          {"cost_owned", true},
                          {"has_additional_hidden_costs", false}}};
}

ListRef FreeEntry() {
    return SingleEntry(/*amount=*/0, /*free=*/true);
}

int64_t TotalOf(const Cost& cost, int64_t purchaseCount) {
    return CostExtension::GetTotal(cost, std::max<int64_t>(purchaseCount, 1));
}

/// Returns the entry for one cost. It shows either the amount to pay or the amount that the player owns. If the type of
/// the cost is unknown, the entry has no icon, and the player can't pay it.
DictionaryRef EntryFor(const ICloneableReward& cost, int64_t amountToPay, int64_t shownAmount) {
    const auto detail =
        ProductRewardUtils::IsTypeSupported(cost) ? ICloneableRewardInfoExtensions::GetDetail(cost) : std::nullopt;
    const bool canPay = ProductRewardUtils::GetOwnedAmount(cost) >= amountToPay;
    return {
        {"icon", detail.value_or(Reward::Detail()).assetName},
        {"amount", LocalizationUtility::FormatDecimal(shownAmount, /*shortenFromThisNumber=*/NameOfNumber::M_MILLION)},
        {"free", false},
        {"cost_owned", canPay}};
}

} // namespace

ListRef CostListWidgetDataFactory::PopulateCostListWidget(const Costs& costs, int64_t purchaseCount,
                                                          const std::optional<std::string>& iapPrice,
                                                          bool hideMultipleCosts) {
    if (iapPrice)
        return SingleEntry(*iapPrice, /*free=*/false);
    const bool hasNoPrice = !costs;
    if (hasNoPrice)
        return {};
    if (CostExtension::IsFree(*costs))
        return FreeEntry();
    const bool showsOnlyFirst = hideMultipleCosts && costs->size() > 1;
    const ListRef entries;
    for (const Ref<Cost>& cost : *costs) {
        const int64_t amountToPay = TotalOf(*cost, purchaseCount);
        const DictionaryRef entry = EntryFor(*cost, amountToPay, /*shownAmount=*/amountToPay);
        entry["has_additional_hidden_costs"] = showsOnlyFirst;
        entries.Add(entry);
        if (showsOnlyFirst)
            break;
    }
    return entries;
}

ListRef CostListWidgetDataFactory::PopulateOwnedCostListWidget(const Costs& costs, int64_t purchaseCount) {
    if (!costs)
        return {};
    if (CostExtension::IsFree(*costs))
        return FreeEntry();
    const ListRef entries;
    // Shows how much the player owns, and not how much they must pay.
    for (const Ref<Cost>& cost : *costs)
        entries.Add(EntryFor(*cost, TotalOf(*cost, purchaseCount),
                             /*shownAmount=*/ProductRewardUtils::GetOwnedAmount(*cost)));
    return entries;
}

ListRef CostListWidgetDataFactory::PopulateTotalWidget(const std::vector<Ref<Reward>>& total) {
    if (total.empty())
        return FreeEntry();
    const ListRef entries;
    for (const Ref<Reward>& cost : total)
        entries.Add(EntryFor(*cost, /*amountToPay=*/cost->amount, /*shownAmount=*/cost->amount));
    return entries;
}

} // namespace Pellory
