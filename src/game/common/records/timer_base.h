#pragma once

#include "game/common/records/timer_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

class AbstractTimerTracker;

/// How the server names a timer. What the scope and the result mean depends on its type.
struct TimerBase : Object {
    TimerType timerType = TimerType::EXPLORATION;
    int slot = 0;
    std::optional<int> scopeType;
    std::optional<int64_t> scopeId;
    std::optional<int> fireResultId;
    std::optional<int> fireResultValue;

    static void Describe(Fields<TimerBase>& fields);
};

/// Each query answers nothing for a timer of a type that has no such thing.
class TimerBaseExtension {
public:
    static std::optional<int> GetLandId(const TimerBase& timer);
    static std::optional<int> GetBuildingId(const TimerBase& timer);
    static std::optional<int> GetBuildingLevel(const TimerBase& timer);
    static std::optional<int> GetResearchId(const TimerBase& timer);
    static std::optional<int> GetResearchLevel(const TimerBase& timer);
    static std::optional<int> GetPoolType(const TimerBase& timer);
    static std::optional<int> GetTroopPoolId(const TimerBase& timer);
    static std::optional<int> GetTroopId(const TimerBase& timer);
    static std::optional<int> GetTroopAmount(const TimerBase& timer);
    static std::optional<int64_t> GetCombatInstanceId(const TimerBase& timer);
    static std::optional<int> GetEquipmentId(const TimerBase& timer);
    static std::optional<int> GetEquipmentLevel(const TimerBase& timer);
    static std::optional<int> GetRewardContainerInstanceId(const TimerBase& timer);
    static std::optional<int> GetProgressionVector(const TimerBase& timer);
    static std::optional<int> GetHeroType(const TimerBase& timer);
    static std::optional<int> GetExpectedValue(const TimerBase& timer);

    /// The same type, scope and result. An absent value counts as 0.
    static bool IsEquivalentTo(const TimerBase& timer, const AbstractTimerTracker& tracker);
};

} // namespace Pellory
