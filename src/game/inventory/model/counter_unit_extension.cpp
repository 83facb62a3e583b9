/*
 * Answers questions about an item from its table record, and routes its use and purchase. Some
 * fields exist only in certain record classes, so the checks cast the record before they read
 * them. Consume chooses a controller by item type and either hands the callbacks to it or reports
 * a failure itself, while Buy goes straight to the server call. The comparers give lists a fixed
 * order, with the id as the tie-breaker.
 */
#include "game/inventory/model/counter_unit_extension.h"

#include "game/inventory/model/counter_unit_consumption.h"
#include "game/inventory/model/inventory_api.h"
#include "game/inventory/model/inventory_service.h"
#include "game/inventory/records/user_counter_unit.h"
#include "game/realm/model/calls/world_service.h"
#include "runtime/sort.h"

#include <tuple>

namespace Pellory {

// IsTokenGrantingReward returns false for a type that is missing here. A new kind of granting item
// needs an entry here and a comparison of its id there.
const Dictionary<CounterUnit::Type, RewardType> CounterUnitExtension::REWARD_GRANT_MAPPING{
    {CounterUnit::Type::ResourceToken, RewardType::RESOURCE},
    {CounterUnit::Type::Energy, RewardType::ENERGY},
};

int CounterUnitExtension::GetTeleportTypeOrDefault(const CounterUnit& unit) {
    return unit.teleportType.value_or(TeleportType::GENERIC);
}

int CounterUnitExtension::GetTeleportTargetTypeOrDefault(const CounterUnit& unit) {
    return unit.teleportTargetType.value_or(TeleportTargetType::TARGETED);
}

int64_t CounterUnitExtension::GetUserOwnedCount(const CounterUnit& unit) {
    return InventoryService::GetOwnedCount(unit.id);
}

// An item without a value counts as 0. Four items worth 500 give 2000. The product is a float, so
// totals above 16,777,216 can be rounded.
float CounterUnitExtension::GetSafeUserOwnedValue(const CounterUnit& unit) {
    return GetSafeValue(unit) * static_cast<float>(GetUserOwnedCount(unit));
}

// Whether the inventory shows a button to use the item.
bool CounterUnitExtension::CanUse(const CounterUnit& unit) {
    switch (unit.type) {
    case CounterUnit::Type::Energy:
    case CounterUnit::Type::ResourceToken:
    case CounterUnit::Type::Shield: return true;
    // The target type is tested as a set of bits, so an item that has other bits besides
    // UNTARGETED also passes.
    case CounterUnit::Type::Teleport:
        // The player can't choose a target in the inventory.
        return (GetTeleportTargetTypeOrDefault(unit) & TeleportTargetType::UNTARGETED) != 0;
    default: return false;
    }
}

// Depends on the order of the enum: a type inserted between the two bounds can be used in bulk
// without a change here.
bool CounterUnitExtension::CanUseMulti(const CounterUnit& unit) {
    // These types are hero experience, energy, speed-up tokens and resource tokens.
    return unit.type >= CounterUnit::Type::HeroExperienceItem && unit.type <= CounterUnit::Type::ResourceToken;
}

bool CounterUnitExtension::IsUseDisabled(const CounterUnit& unit) {
    return unit.type == CounterUnit::Type::Shield && !WorldService::CanUserShield();
}

bool CounterUnitExtension::IsTokenGrantingReward(const CounterUnit& unit, RewardType rewardType, int rewardId) {
    const RewardType* grantedType = REWARD_GRANT_MAPPING.Find(unit.type);
    if (!unit.active || !grantedType || *grantedType != rewardType)
        return false;
    // The meaning of `rewardId` follows the record class: an energy type for energy items, a
    // resource type for resource tokens.
    if (const auto* energyItem = dynamic_cast<const EnergyCounterUnit*>(&unit))
        return energyItem->energyType == rewardId;
    const auto* resourceToken = dynamic_cast<const ResourceTokenCounterUnit*>(&unit);
    return resourceToken && resourceToken->resourceType == rewardId;
}

bool CounterUnitExtension::CanSpeedupAllTimerTypes(const CounterUnit& unit) {
    const auto* token = dynamic_cast<const SpeedupTokenCounterUnit*>(&unit);
    // A token that names no timer type works on all of them, so the empty field is the condition
    // here.
    return token && !token->speedupTimerType;
}

bool CounterUnitExtension::CanSpeedupTimerType(const CounterUnit& unit, TimerType timerType) {
    const auto* token = dynamic_cast<const SpeedupTokenCounterUnit*>(&unit);
    // Without a timer type, `value_or` compares the argument with itself, which is true. A token
    // for one type fails for another.
    return token && token->speedupTimerType.value_or(timerType) == timerType;
}

void CounterUnitExtension::Consume(const CounterUnit& unit, int64_t amount, const Ref<Object>& context,
                                   RemoteSuccessCallback<> success, RemoteFailureCallback<> failure) {
    const auto controller = CounterUnitConsumptionManager::GetController(unit.type);
    // The amount is checked first, so a request for 0 items reports the amount even if the type
    // has no controller.
    if (amount < 1)
        failure(/*data=*/nullptr, "must use at least one item."); // There is no answer, because no call was made.
    else if (!controller || IsUseDisabled(unit))
        AbstractCounterUnitConsumptionController::Refuse(failure);
    else
        controller->Consume(unit, amount, context, success, failure);
}

void CounterUnitExtension::Buy(const CounterUnit& unit, int amount, RemoteSuccessCallback<> success,
                               RemoteFailureCallback<> failure) {
    ItemAPI::PurchaseItemsWithPoints(unit.id, amount, success, failure);
}

Ref<CounterUnit> UserCounterUnitExtension::GetUnit(const UserCounterUnit& holding) {
    return InventoryService::GetItem(holding.counterUnitId);
}

Ref<CounterUnit> GroupCounterUnitExtension::GetUnit(const GroupCounterUnit& holding) {
    return InventoryService::GetItem(holding.counterUnitId);
}

int CounterUnitSortComparer::operator()(const Ref<CounterUnit>& a, const Ref<CounterUnit>& b) const {
    // The id counts only if the sort types are equal: sort type 2 with id 9 comes before 3 with id
    // 1, but after 2 with id 4.
    const int order = Compare(std::tie(a->sortType, a->id), std::tie(b->sortType, b->id));
    return inverted ? -order : order;
}

int UserCounterUnitSortComparer::operator()(const Ref<UserCounterUnit>& a, const Ref<UserCounterUnit>& b) const {
    const Ref<CounterUnit> first = UserCounterUnitExtension::GetUnit(*a);
    const Ref<CounterUnit> second = UserCounterUnitExtension::GetUnit(*b);
    // Only the comparison of two known items uses `inverted`, so unknown items stay at the end in
    // both directions.
    if (first && second)
        return CounterUnitSortComparer{inverted}(first, second);
    // An item that the tables lack comes last.
    return Compare(!first, !second);
}

} // namespace Pellory
