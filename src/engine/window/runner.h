#pragma once

#include "engine/window/window.h"

#include <filesystem>
#include <optional>

namespace Engine {

struct RunOptions {
    std::string title = {};
    bool headless = false;
    /// Of real time, after which it quits by itself.
    std::optional<double> seconds = {};
    /// Where the last frame is saved; nowhere when empty.
    std::filesystem::path screenshot = {};
};

/// Runs the frames of the program at the target rate, sleeping between them.
class Runner {
public:
    /// Opens the window, so that whatever is set up before `Run` sees the real screen.
    explicit Runner(RunOptions options);

    /// Until the time is up, a quit is requested, the window is closed or the process is interrupted.
    /// Then it quits the frame loop, even if the screenshot cannot be saved, which throws.
    void Run();

private:
    void RunFrames();
    void SaveScreenshot();

    RunOptions options;
    std::optional<Window> window;
};

} // namespace Engine
