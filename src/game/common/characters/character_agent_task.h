#pragma once

#include "engine/math/quaternion.h"
#include "runtime/callback.h"
#include "runtime/date_time.h"

namespace Pellory {

/// One move of a character. Positions are in world space, and times by the server's clock.
struct CharacterAgentTask : Object {
    /// Where a first task starts. Without one, the character is placed at the target.
    std::optional<Vector3> sourcePosition;
    std::optional<DateTime> sourceDepartureTime;
    Vector3 targetPosition;
    std::optional<DateTime> targetArrivalTime;
    /// Counts from now, when there is no arrival time.
    std::optional<float> maxTravelDurationSeconds;
    std::optional<Quaternion> targetOrientation;
    bool disableSpeedScaling = false;
    bool disableTeleportWhenTimeLimitExceeded = false;
    /// Also runs for an arrival by teleport, which may be inside the call that gives the task.
    Callback<> onArrival;

    /// The same place by the same time.
    bool TargetEquals(const CharacterAgentTask& other) const {
        return (targetPosition - other.targetPosition).SqrMagnitude() < 9.9999994e-11f &&
               targetArrivalTime == other.targetArrivalTime &&
               maxTravelDurationSeconds == other.maxTravelDurationSeconds;
    }
};

} // namespace Pellory
