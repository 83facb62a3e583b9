#pragma once

#include "engine/frame/frame_time.h"

namespace Engine {

/// Which of the frame loop's two times a wait counts in.
enum class TimeBase { Game, Real };

/// A moment of frame time.
struct Deadline {
    static Deadline In(double seconds, TimeBase base) { return {Now(base) + seconds, base}; }
    static double Now(TimeBase base) { return base == TimeBase::Game ? Time::GameTime() : Time::UnscaledTime(); }

    /// The slack keeps sums of frame lengths from missing a round moment by a frame.
    bool HasPassed() const { return Now(base) + 1e-6 >= moment; }

    double moment = 0;
    TimeBase base = TimeBase::Game;
};

} // namespace Engine
