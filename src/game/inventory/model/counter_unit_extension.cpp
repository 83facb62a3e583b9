#include "game/inventory/model/counter_unit_extension.h"

#include "runtime/sort.h"

#include <tuple>

namespace Pellory {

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

bool CounterUnitExtension::CanUse(const CounterUnit& unit) {
    switch (unit.type) {
    case CounterUnit::Type::Energy:
    case CounterUnit::Type::ResourceToken:
    case CounterUnit::Type::Shield: return true;
    case CounterUnit::Type::Teleport:
        return (GetTeleportTargetTypeOrDefault(unit) & TeleportTargetType::UNTARGETED) != 0;
    default: return false;
    }
}

bool CounterUnitExtension::CanUseMulti(const CounterUnit& unit) {
    return unit.type >= CounterUnit::Type::HeroExperienceItem && unit.type <= CounterUnit::Type::ResourceToken;
}

bool CounterUnitExtension::IsTokenGrantingReward(const CounterUnit& unit, RewardType rewardType, int rewardId) {
    const RewardType* granted = REWARD_GRANT_MAPPING.Find(unit.type);
    if (!unit.active || !granted || *granted != rewardType)
        return false;
    if (const auto* refill = dynamic_cast<const EnergyCounterUnit*>(&unit))
        return refill->energyType == rewardId;
    const auto* token = dynamic_cast<const ResourceTokenCounterUnit*>(&unit);
    return token && token->resourceType == rewardId;
}

bool CounterUnitExtension::CanSpeedupAllTimerTypes(const CounterUnit& unit) {
    const auto* token = dynamic_cast<const SpeedupTokenCounterUnit*>(&unit);
    return token && !token->speedupTimerType;
}

bool CounterUnitExtension::CanSpeedupTimerType(const CounterUnit& unit, TimerType timerType) {
    const auto* token = dynamic_cast<const SpeedupTokenCounterUnit*>(&unit);
    return token && token->speedupTimerType.value_or(timerType) == timerType;
}

int CounterUnitSortComparer::operator()(const Ref<CounterUnit>& a, const Ref<CounterUnit>& b) const {
    const int order = Compare(std::tie(a->sortType, a->id), std::tie(b->sortType, b->id));
    return inverted ? -order : order;
}

} // namespace Pellory
