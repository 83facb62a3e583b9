#pragma once

#include "runtime/event.h"

namespace Engine {

/// The phases of a frame in which the engine's systems do their work; see `FrameLoop::On`.
enum class FramePhase { Input, Tweens, Layout, Meshes, Draw };

/// Runs the frames. Each frame consists of these steps, in this order: actions that were posted to the main thread,
/// input, fixed steps, updates, tweens, scheduled callbacks and routines, late updates, layout, meshes, drawing,
/// routines that wait for the end of the frame, the destruction of nodes, and the saving of changed preferences. If
/// something throws, the error is logged and the frame continues.
class FrameLoop {
public:
    /// Runs one frame. Its length is the time that has passed since the previous one. The caller decides how often
    /// frames run.
    static void RunFrame();

    /// Returns the event of a phase. Its listeners remain until the program ends, even after a `Shutdown`.
    static Event<>& On(FramePhase phase);

    /// Pauses or resumes the program. If this changes the state, the components on active nodes are notified. Pausing
    /// also saves the preferences.
    static void SetPaused(bool paused);
    static bool IsPaused();

    /// Asks the code that runs the frames to call `Quit`.
    static void RequestQuit();
    static bool IsQuitRequested();

    /// Saves the preferences, notifies the components on active nodes that the program ends, and shuts down.
    static void Quit();

    /// Waits for the work on other threads, destroys all scenes and drops everything that should run later. Afterwards,
    /// the engine can start again from the beginning.
    static void Shutdown();
    /// Invoked by `Shutdown`, after the scenes were destroyed. Systems with a state of their own reset it then.
    static Event<>& OnShutdown();

    /// In frames per second.
    static inline int targetFrameRate = 60;
};

} // namespace Engine
