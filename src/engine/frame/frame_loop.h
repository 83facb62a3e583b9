#pragma once

#include "runtime/event.h"

namespace Engine {

/// The places in a frame where the engine's systems do their work.
enum class FramePhase { Input, Tweens, Layout, Meshes, Draw };

/// Runs frames. One frame is: work posted by other threads and finished loads, input, fixed steps,
/// update, tweens, scheduled calls and routines, late update, layout, meshes, draw, end-of-frame
/// routines, destruction. What any of it throws is logged, and the frame goes on.
class FrameLoop {
public:
    /// Takes its length from the clock. Whoever calls it also paces it.
    static void RunFrame();

    /// The listeners stay for the life of the program, through `Shutdown` too.
    static Event<>& On(FramePhase phase);

    /// Tells the components when the state changes.
    static void SetPaused(bool paused);
    static bool IsPaused();

    /// Asks whoever runs the frames to end in the orderly way, with `Quit`.
    static void RequestQuit();
    static bool IsQuitRequested();

    /// Saves, tells the components that the program ends, then shuts down.
    static void Quit();

    /// Destroys every scene and drops all pending work, leaving the engine as it was at launch.
    static void Shutdown();
    /// Raised at the end of `Shutdown`, for systems that keep state of their own.
    static Event<>& OnShutdown();

    /// Frames a second.
    static inline int targetFrameRate = 60;
};

} // namespace Engine
