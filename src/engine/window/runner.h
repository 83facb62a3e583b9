#pragma once

#include "engine/window/window.h"

#include <filesystem>
#include <optional>

namespace Engine {

struct RunOptions {
    std::string title = {};
    bool headless = false;
    /// The program ends by itself after this number of seconds in real time. If it is null, there is no such limit.
    std::optional<double> seconds = {};
    /// The file to which the last frame is saved. If the path is empty, it isn't saved.
    std::filesystem::path screenshot = {};
};

/// Runs the frames of the program at the target frame rate. Sleeps between them.
class Runner {
public:
    /// Opens the window, unless the program runs without one. So everything that is set up before `Run` already knows
    /// the size of the screen.
    explicit Runner(RunOptions options);

    /// Runs frames until the program should end, for example because the window was closed. Then saves the screenshot,
    /// if there should be one, and calls `FrameLoop::Quit`. Throws if the screenshot can't be saved.
    void Run();

private:
    void RunFrames();
    void SaveScreenshotIfRequested();

    RunOptions options;
    std::optional<Window> window;
};

} // namespace Engine
