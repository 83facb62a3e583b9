#pragma once

#include "game/common/records/timer_type.h"
#include "runtime/fields_fwd.h"
#include "runtime/ref.h"

namespace Pellory {

class AbstractTimerTracker;

/// The fields by which the server identifies a timer. The meaning of the scope and of the result depends on the timer's
/// type.
struct TimerBase : Object {
    TimerType timerType = TimerType::EXPLORATION;
    int slot = 0;
    std::optional<int> scopeType;
    std::optional<int64_t> scopeId;
    std::optional<int> fireResultId;
    std::optional<int> fireResultValue;

    static void Describe(Fields<TimerBase>& fields);
};

/// Reads values that only timers of certain types have, such as the id of a research. For all other timers, the getters
/// return null.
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

    /// Whether the tracker counts down this timer: all fields of `TimerBase` except `slot` must be the same. A missing
    /// value counts as 0.
    static bool IsEquivalentTo(const TimerBase& timer, const AbstractTimerTracker& tracker);
};

} // namespace Pellory
