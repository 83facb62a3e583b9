#pragma once

#include "engine/math/quaternion.h"
#include "runtime/callback.h"
#include "runtime/date_time.h"

namespace Pellory {

/// A walk of one character to a target. Positions are in world space, and times are by the server's clock.
struct CharacterAgentTask : Object {
    /// The place where the character's first walk begins. If it is not set, the character appears at the target.
    std::optional<Vector3> sourcePosition;
    std::optional<DateTime> sourceDepartureTime;
    Vector3 targetPosition;
    std::optional<DateTime> targetArrivalTime;
    /// Limits the duration of the walk if there is no `targetArrivalTime`.
    std::optional<float> maxTravelDurationSeconds;
    std::optional<Quaternion> targetOrientation;
    bool disableSpeedScaling = false;
    bool disableTeleportWhenTimeLimitExceeded = false;
    /// Runs when the character has arrived, even if it was teleported to the target. It may run before
    /// `CharacterAgent::Setup` or `UpdateTask` returns.
    Callback<> onArrival;

    /// Whether both tasks have the same target position and the same time limit.
    bool TargetEquals(const CharacterAgentTask& other) const {
        return (targetPosition - other.targetPosition).SqrMagnitude() < 9.9999994e-11f &&
               targetArrivalTime == other.targetArrivalTime &&
               maxTravelDurationSeconds == other.maxTravelDurationSeconds;
    }
};

} // namespace Pellory
