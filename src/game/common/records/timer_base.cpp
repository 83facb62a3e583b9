/*
 * Gives the generic fields of a timer the meaning they have for its type, and matches timers with
 * trackers. Each getter checks the type first and then returns one field as it is, so one field
 * serves several getters: `fireResultId` is a building for `CONSTRUCTION` but a troop for
 * `TRAINING`. A null result therefore means either that the type doesn't fit or that the field
 * itself is unset. A new timer type has to be added to each getter that should answer for it.
 */
#include "game/common/records/timer_base.h"

#include "game/common/timers/abstract_timer_tracker.h"
#include "runtime/fields.h"

namespace Pellory {

namespace {

using enum TimerType;

// The fold stops at the first type that matches, and is false if no types are given.
bool IsOneOf(const TimerBase& timer, std::same_as<TimerType> auto... types) {
    return ((timer.timerType == types) || ...);
}

} // namespace

void TimerBase::Describe(Fields<TimerBase>& fields) {
    fields.Add("timer_type", &TimerBase::timerType)
        .Add("slot", &TimerBase::slot)
        .Add("scope_type", &TimerBase::scopeType)
        .Add("scope_id", &TimerBase::scopeId)
        .Add("fire_result_id", &TimerBase::fireResultId)
        .Add("fire_result_value", &TimerBase::fireResultValue);
}

// The land is stored in different fields: a construction has it as its scope, an exploration or a
// city combat as its result. With `scopeId` 7, `fireResultId` 40 and `fireResultValue` 3, a
// construction gives land 7, building 40 and level 3.
std::optional<int> TimerBaseExtension::GetLandId(const TimerBase& timer) {
    // `scopeId` has 64 bits, so a land id must fit into an `int` here. Null stays null.
    if (IsOneOf(timer, CONSTRUCTION))
        return timer.scopeId;
    return IsOneOf(timer, EXPLORATION, CITY_COMBAT) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetBuildingId(const TimerBase& timer) {
    return IsOneOf(timer, CONSTRUCTION) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetBuildingLevel(const TimerBase& timer) {
    return IsOneOf(timer, CONSTRUCTION) ? timer.fireResultValue : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetResearchId(const TimerBase& timer) {
    return IsOneOf(timer, RESEARCH) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetResearchLevel(const TimerBase& timer) {
    return IsOneOf(timer, RESEARCH) ? timer.fireResultValue : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetPoolType(const TimerBase& timer) {
    return IsOneOf(timer, TRAINING, HEALING) ? timer.scopeType : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetTroopPoolId(const TimerBase& timer) {
    return IsOneOf(timer, TRAINING, HEALING) ? timer.scopeId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetTroopId(const TimerBase& timer) {
    return IsOneOf(timer, TRAINING, HEALING) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetTroopAmount(const TimerBase& timer) {
    return IsOneOf(timer, TRAINING, HEALING) ? timer.fireResultValue : std::nullopt;
}

std::optional<int64_t> TimerBaseExtension::GetCombatInstanceId(const TimerBase& timer) {
    // Stays at 64 bits, unlike the troop pool id, which is read from the same field.
    return IsOneOf(timer, CITY_COMBAT) ? timer.scopeId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetEquipmentId(const TimerBase& timer) {
    return IsOneOf(timer, CRAFTING) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetEquipmentLevel(const TimerBase& timer) {
    return IsOneOf(timer, CRAFTING) ? timer.fireResultValue : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetRewardContainerInstanceId(const TimerBase& timer) {
    return IsOneOf(timer, CHEST_UNLOCKING) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetProgressionVector(const TimerBase& timer) {
    return IsOneOf(timer, HERO_TIER, HERO_RANK) ? timer.scopeType : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetHeroType(const TimerBase& timer) {
    return IsOneOf(timer, HERO_TIER, HERO_RANK) ? timer.fireResultId : std::nullopt;
}

std::optional<int> TimerBaseExtension::GetExpectedValue(const TimerBase& timer) {
    return IsOneOf(timer, HERO_TIER, HERO_RANK) ? timer.fireResultValue : std::nullopt;
}

bool TimerBaseExtension::IsEquivalentTo(const TimerBase& timer, const AbstractTimerTracker& tracker) {
    // A missing value counts as 0.
    const auto same = [](std::optional<int64_t> a, std::optional<int64_t> b) { return a.value_or(0) == b.value_or(0); };
    // The type is compared first, so a tracker of another type isn't asked for its other values.
    // An unset `scopeId` matches 0 but not 5.
    return timer.timerType == tracker.GetTimerType() && same(timer.scopeType, tracker.GetScopeType()) &&
           same(timer.scopeId, tracker.GetScopeId()) && same(timer.fireResultId, tracker.GetFireResultId()) &&
           same(timer.fireResultValue, tracker.GetFireResultValue());
}

} // namespace Pellory
