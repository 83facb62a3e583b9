/*
 * Fills the widget data for the details of one reward, and for the countdown to the next increase
 * of an energy reward. The view reads its arguments first, because the amount it then observes
 * depends on the reward's type and id. Each change of that amount fills the data again, and an
 * unknown reward closes the view. The countdown is a child that takes type and id from its
 * parent's dictionary and recalculates on timer ticks.
 */
#include "game/inventory/ui/rewards/reward_detail_view_populator.h"

#include "engine/data/type_registry.h"
#include "foundation/localization/localization_utility.h"
#include "game/common/rewards/reward_service.h"
#include "game/common/timers/timer_observations.h"
#include "game/common/ui/rewards/reward_detail_widget_data_factory.h"
#include "game/common/ui/view_presentor_utility.h"
#include "game/equipment/ui/furniture_widget_data_factory.h"
#include "game/inventory/model/inventory_reward_detail_factories.h"
#include "game/inventory/ui/inventory_widget_data_factory.h"

namespace Pellory {

void RewardDetailViewPopulator::RuntimeInitialize() {
    AddCallback("on_deep_link", &RewardDetailViewPopulator::OnDeepLink);
    // Sets an empty link, because the widgets need this key. The real link is missing if the tables lack the reward.
    widgetData["deep_link"] = DictionaryRef();
}

void RewardDetailViewPopulator::RuntimeSetup(const ListRef& args) {
    // Arguments are matched by position, so the two ignored ones must stay for `reward` to be read
    // from the seventh place.
    ReadArguments(args, rewardType, rewardId, showOwnedCount, amount, std::ignore, std::ignore, reward);
}

void RewardDetailViewPopulator::StartRuntimePopulating() {
    if (showOwnedCount)
        observations.Observe(RewardService::AmountOf(rewardType, rewardId),
                             {this, &RewardDetailViewPopulator::Populate});
    // Without an owned count nothing is observed, and this is the only call.
    Populate();
}

void RewardDetailViewPopulator::Populate() {
    widgetData["required_shards_number"] = 0; // Only the Pops of a hero have such a number.
    // `GetRewardDetailWidgetData` fills at most one of these two cards, so both are emptied first.
    FurnitureWidgetDataFactory::PopulateEmptyEquipmentCard(widgetData);
    InventoryWidgetDataFactory::PopulateEmptyCounterUnitCard(widgetData);
    // Fills `widgetData`, and returns null for an unknown reward.
    const bool isKnownReward = RewardDetailWidgetDataFactory::GetRewardDetailWidgetData(
                                   widgetData, rewardType, rewardId, amount, showOwnedCount, /*protectedCapContext=*/{},
                                   /*protectedCapSourceFilterFn=*/{}, reward.Get())
                                   .has_value();
    if (isKnownReward)
        SetDirty();
    else
        DismissView();
}

void RewardDetailViewPopulator::OnDeepLink(const ListRef& viewParams) {
    ViewPresentorUtility::FollowLink(viewParams);
}

// The parent puts this into its own data. `OnBaseDictionaryChangeFromParent` reads the same two
// keys back, so both methods must change together.
DictionaryRef RewardRefreshCountdownChildPopulator::PopulateWidgetData(RewardType rewardType, int rewardId) {
    return {{REWARD_TYPE_DATA_KEY, rewardType}, {REWARD_ID_DATA_KEY, rewardId}};
}

void RewardRefreshCountdownChildPopulator::OnBaseDictionaryChangeFromParent(const DictionaryRef& dictionary) {
    // With designer data, neither this method nor `StartPopulating` calls `Populate`, so the
    // parent's reward and the ticks can't overwrite that data.
    if (!useDesignerData) {
        rewardType = dictionary.Get(REWARD_TYPE_DATA_KEY).TryAs<RewardType>();
        rewardId = dictionary.Get(REWARD_ID_DATA_KEY).TryAs<int>();
        Populate();
    }
    ChildWidgetPopulator::OnBaseDictionaryChangeFromParent(dictionary);
}

void RewardRefreshCountdownChildPopulator::StartPopulating() {
    ChildWidgetPopulator::StartPopulating();
    if (!useDesignerData)
        observations.Observe(TimerObservations::Ticks, {this, &RewardRefreshCountdownChildPopulator::Populate});
}

void RewardRefreshCountdownChildPopulator::Populate() {
    // Until both values are known, the widget data stays as it is.
    if (!rewardType || !rewardId)
        return;
    if (rewardType != RewardType::ENERGY)
        throw ArgumentError("Reward does not support time to refresh");
    // The cast to a reference throws if the factory has another type, which is why other reward
    // types are rejected before it.
    const auto& energy =
        dynamic_cast<const EnergyRewardDetailFactory&>(RewardService::GetRewardTypeDetailFactory(*rewardType));
    const TimeSpan timeToNextIncrease = energy.GetTimeToRefresh(*rewardId);
    // Uses >= because the owned amount can exceed the cap: 20 of 20 is full, and so is 25 of 20.
    const bool isFull =
        energy.GetOwnedAmount(*rewardId, /*offsetAmount=*/0) >= energy.GetOwnedCap(*rewardId, /*offsetAmount=*/0);
    const bool isVisible = timeToNextIncrease > TimeSpan::Zero() && !isFull;
    widgetData["is_visible"] = isVisible;
    // While hidden, `countdown_text` keeps its last value, so `is_visible` decides whether it
    // counts.
    if (isVisible)
        widgetData["countdown_text"] =
            LocalizationUtility::FormatTimeSpan(timeToNextIncrease, /*alwaysShowsHours=*/false, /*shorten=*/false);
    SetDirty();
}

const Registration rewardDetailViewPopulator([](TypeRegistry& types) {
    types.Add<RewardDetailViewPopulator>().Add<RewardRefreshCountdownChildPopulator>();
});

} // namespace Pellory
