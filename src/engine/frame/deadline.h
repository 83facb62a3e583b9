#pragma once

#include "engine/frame/frame_time.h"

namespace Engine {

/// The two kinds of time in which a wait can be measured. `Game` can be scaled, and `Real` follows the clock; see
/// `Time`.
enum class TimeBase { Game, Real };

/// The moment when a wait ends, in the time of the frame loop.
struct Deadline {
    static Deadline In(double seconds, TimeBase timeBase) { return {Now(timeBase) + seconds, timeBase}; }
    static double Now(TimeBase timeBase) {
        return timeBase == TimeBase::Game ? Time::GameTime() : Time::UnscaledTime();
    }

    /// Whether the wait is over. This allows a small error, because the lengths of the frames never add up exactly.
    /// Otherwise, a wait could end one frame too late.
    bool HasPassed() const { return Now(timeBase) + 1e-6 >= moment; }

    double moment = 0;
    TimeBase timeBase = TimeBase::Game;
};

} // namespace Engine
