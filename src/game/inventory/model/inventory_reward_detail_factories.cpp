/*
 * Gives energy, items, resources and points a common way to report their texts, owned amounts and
 * changes. Descriptions come from the tables, while owned amounts are read from the stores at the
 * time of the call. An id that the tables lack leads to an empty result such as no detail, 0 or
 * false, and not to an error. The observing methods return a callback that ends the observation.
 */
#include "game/inventory/model/inventory_reward_detail_factories.h"

#include "game/common/attributes/attribute_service.h"
#include "game/common/timers/timer_tracking_controller.h"
#include "game/core/stores/config_store.h"
#include "game/core/tables/tech_tree_store.h"
#include "game/inventory/model/bank_store.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/model/item_store.h"
#include "game/inventory/model/resource_store.h"
#include "game/inventory/model/user_energy_extension.h"
#include "runtime/numeric.h"

namespace Pellory {
namespace {

// Leaves `offsetAmount` out of the count and stops at 0. With 50 owned, an offset of 20 gives 30,
// and an offset of 80 gives 0 instead of -30. The explicit type is needed because the two
// arguments of `std::max` differ in type.
int64_t AmountWithoutOffset(int64_t amount, int offsetAmount) {
    return std::max<int64_t>(amount - offsetAmount, 0);
}

/// Returns the amount that attackers can't take from the player.
float QueryProtectedCap(const char* rewardType, int rewardId, const DictionaryRef& context,
                        const AttributeSourceFilter& sourceFilter, const AttributeSources& additionalSources = {}) {
    // Builds a new dictionary, so that the caller's context stays unchanged. The caller's entries
    // are set last and therefore replace these two if they have the same keys.
    const DictionaryRef fullContext{{"reward_type", rewardType}, {"reward_id", rewardId}};
    for (const auto& [key, value] : context)
        fullContext.Set(key, value);
    return AttributeService::Query(PelloryAttributeGroups::PROTECTED_CAP, /*baseValue=*/0, fullContext, sourceFilter,
                                   /*injected=*/additionalSources);
}

// Returns null if the player doesn't have this energy, so callers must check before they read it.
Ref<UserEnergy> FindOwnedEnergy(int energyType) {
    return ResourceStore::Instance().userEnergy.Get(energyType);
}

/// Calls `callback` every second if the player has this energy, because it refills without a change in the store.
/// Returns the callback that ends this observation.
Callback<> ObserveRegeneration(int energyType, const AmountObserver& callback) {
    // Looks the energy up at each tick, so energy that the player gets later is reported too. If
    // the displayed amount rose from 41 to 42 in the last second, the callback gets 41 and 42. If
    // nothing changed, it gets 42 twice, so it must accept calls without a difference.
    const auto reportAmounts = [=] {
        if (const Ref<UserEnergy> ownedEnergy = FindOwnedEnergy(energyType))
            callback(/*oldAmount=*/UserEnergyExtension::GetDisplayedAmount(*ownedEnergy, /*offsetSeconds=*/-1),
                     /*newAmount=*/UserEnergyExtension::GetDisplayedAmount(*ownedEnergy));
    };
    // Gives the observer the owner of `callback`, so that the observation ends when this owner is destroyed.
    const Ref<Object> owner = callback.Owner();
    // Without an owner, nothing but the returned callback ends the observation.
    const Callback<> observer = owner ? Callback<>(owner, reportAmounts) : Callback<>(reportAmounts);
    TimerTrackingController& timers = TimerTrackingController::Instance();
    timers.ObserveTicks(observer);
    // Captures a copy of `observer`, so that the removal passes the same callback that was added.
    return {&timers, [&timers, observer] { timers.RemoveTickObservation(observer); }};
}

} // namespace

bool EnergyRewardDetailFactory::ShouldDisplayReward(int rewardId) const {
    const Ref<Energy>& energy = TechTreeStore::Tables().energy[rewardId];
    // GetDetail doesn't make this check, so energy that is no longer active still has a name and a
    // picture.
    return IsActiveRow(energy);
}

std::optional<Reward::Detail> EnergyRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<Energy>& energy = TechTreeStore::Tables().energy[rewardId];
    if (!energy)
        return std::nullopt;
    return Reward::Detail{energy->name, energy->description, energy->displayedAsset, {}};
}

int64_t EnergyRewardDetailFactory::GetOwnedAmount(int rewardId, int offsetAmount) const {
    const Ref<UserEnergy> ownedEnergy = FindOwnedEnergy(rewardId);
    // A result of 0 can mean that the player has no such energy, or that the offset covers all of
    // it.
    return ownedEnergy ? AmountWithoutOffset(UserEnergyExtension::GetDisplayedAmount(*ownedEnergy), offsetAmount) : 0;
}

int64_t EnergyRewardDetailFactory::GetOwnedCap(int rewardId, int) const {
    const Ref<Energy>& energy = TechTreeStore::Tables().energy[rewardId];
    return energy ? EnergyExtension::GetOwnedCap(energy) : 0;
}

Callback<> EnergyRewardDetailFactory::AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const {
    const auto amountOf = [](const Ref<UserEnergy>& ownedEnergy) {
        return UserEnergyExtension::GetDisplayedAmount(*ownedEnergy);
    };
    // Two sources are needed: the store reports changes to the record, and the ticks cover the
    // refilling, during which the record stays the same. One set contains both, so a single call
    // of the returned callback ends them together.
    ObservationSet observations;
    observations.Add(ObserveAmount(ResourceStore::Instance().userEnergy, rewardId, amountOf, callback));
    observations.Add(ObserveRegeneration(rewardId, callback));
    // The caller runs this to end the observation.
    return [observations = std::move(observations)]() mutable { observations.Clear(); };
}

TimeSpan EnergyRewardDetailFactory::GetTimeToRefresh(int rewardId) const {
    const Ref<UserEnergy> ownedEnergy = FindOwnedEnergy(rewardId);
    // Zero is also the result for energy that the player doesn't have.
    return ownedEnergy ? UserEnergyExtension::GetTimeToRefresh(*ownedEnergy) : TimeSpan::Zero();
}

bool ItemRewardDetailFactory::ShouldDisplayReward(int rewardId) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    // `IsActiveRow` must come first, because the item can be null. An active item can still be
    // hidden by its own flag.
    return IsActiveRow(item) && !item->invisible;
}

std::optional<Reward::Detail> ItemRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    if (!item)
        return std::nullopt;
    // An item without a foreground picture shows its ordinary picture instead. The background is
    // passed on as it is, even if it's empty.
    return Reward::Detail{item->name, item->description,
                          item->foregroundAsset.empty() ? item->assetName : item->foregroundAsset,
                          item->backgroundAsset};
}

Dictionary<std::string, std::string> ItemRewardDetailFactory::GetDisplayProperties(int rewardId) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    return item ? item->displayProperties : Dictionary<std::string, std::string>();
}

RewardSortKey ItemRewardDetailFactory::GetSortKey(int rewardId) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    // All items share one group, and the sort type sets their place in it. An unknown item gets 0.
    return {ITEM_SORT_GROUP, item ? item->sortType : 0};
}

std::optional<int> ItemRewardDetailFactory::GetRarity(int rewardId, const ICloneableRewardInfo*) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    return item ? std::optional(item->rarity) : std::nullopt;
}

std::optional<float> ItemRewardDetailFactory::GetValue(int rewardId) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    // Null has two causes: the tables lack the item, or its record has no value.
    return item ? item->value : std::nullopt;
}

int64_t ItemRewardDetailFactory::GetOwnedAmount(int rewardId, int offsetAmount) const {
    return AmountWithoutOffset(InventoryService::GetOwnedCount(rewardId), offsetAmount);
}

int64_t ItemRewardDetailFactory::GetOwnedCap(int rewardId, int) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    // -1 means that the item has no maximum, and 0 that the tables lack it. A maximum of 99 is
    // returned as 99. Callers must check for -1 before they compare an amount with the cap.
    return item ? item->maxCount.value_or(-1) : 0;
}

float ItemRewardDetailFactory::GetProtectedCap(int rewardId, const DictionaryRef& context,
                                               const AttributeSourceFilter& sourceFilterFn) const {
    return QueryProtectedCap("item", rewardId, context, sourceFilterFn);
}

bool ItemRewardDetailFactory::IsLootable(int rewardId) const {
    // For items, a list of ids in the configuration decides this, not a field of the record as for
    // resources.
    return std::ranges::count(ConfigStore::Config().lootableCounterUnitIds, rewardId) > 0;
}

bool ItemRewardDetailFactory::IsGiftable(int rewardId) const {
    const Ref<CounterUnit> item = InventoryService::GetItem(rewardId);
    return item && item->isGiftable;
}

Callback<> ItemRewardDetailFactory::AddObservationOnAmountChange(int rewardId, const AmountObserver& callback) const {
    // The member pointer tells the observation which number to read from the player's record of
    // the item.
    return ObserveAmount(ItemStore::Instance().userItems, rewardId, &UserCounterUnit::count, callback);
}

std::optional<Reward::Detail> ResourceRewardDetailFactory::GetDetail(int rewardId) const {
    const Ref<ResourceInfo>& info = TechTreeStore::Tables().resourceInfos[rewardId];
    if (!info)
        return std::nullopt;
    return Reward::Detail{info->name, info->description, info->styleJson.Get("reward_icon"), {}};
}

int64_t ResourceRewardDetailFactory::GetOwnedAmount(int rewardId, int offsetAmount) const {
    // The cast limits an amount that doesn't fit to the range of `int64_t`. It comes before the
    // subtraction, so that the offset is taken from a whole number.
    return AmountWithoutOffset(SaturatingCast<int64_t>(ResourceStore::Instance().GetDisplayedAmount(rewardId)),
                               offsetAmount);
}

float ResourceRewardDetailFactory::GetProtectedCap(int rewardId, const DictionaryRef& context,
                                                   const AttributeSourceFilter& sourceFilterFn) const {
    // Shares the query with GetProtectedCapWith, so both give the same cap if no sources are
    // injected.
    return GetProtectedCapWith(/*injected=*/{}, rewardId, context, sourceFilterFn);
}

float ResourceRewardDetailFactory::GetProtectedCapWith(const AttributeSources& injected, int rewardId,
                                                       const DictionaryRef& context,
                                                       const AttributeSourceFilter& sourceFilterFn) {
    return QueryProtectedCap("resource", rewardId, context, sourceFilterFn, injected);
}

bool ResourceRewardDetailFactory::IsLootable(int rewardId) const {
    const Ref<ResourceInfo>& info = TechTreeStore::Tables().resourceInfos[rewardId];
    return info && info->isLootable;
}

Callback<> ResourceRewardDetailFactory::AddObservationOnAmountChange(int rewardId,
                                                                     const AmountObserver& callback) const {
    // Uses the same cast as GetOwnedAmount, so that very large amounts are limited in the same way
    // in both. The offset isn't subtracted here.
    const auto amountOf = [](const Ref<UserResource>& ownedResource) {
        return SaturatingCast<int64_t>(ownedResource->amount);
    };
    return ObserveAmount(ResourceStore::Instance().displayedResources, rewardId, amountOf, callback);
}

// Points come in one kind, so this class ignores the reward id: ids 0 and 7 give the same detail.
std::optional<Reward::Detail> PremiumRewardDetailFactory::GetDetail(int) const {
    return Reward::Detail{
        BankUtility::GetPointName(), BankUtility::GetPointDescription(), BankUtility::GetPointAssetName(), {}};
}

int64_t PremiumRewardDetailFactory::GetOwnedAmount(int, int offsetAmount) const {
    return AmountWithoutOffset(BankStore::Instance().Points(), offsetAmount);
}

Callback<> PremiumRewardDetailFactory::AddObservationOnAmountChange(int, const AmountObserver& callback) const {
    // The dictionary contains the plain numbers, so `std::identity` is enough to read them. The
    // account type takes the place of the reward id as the key.
    return ObserveAmount(BankStore::Instance().bankAccountAmounts, BankAccountType::POINTS, std::identity(), callback);
}

} // namespace Pellory
