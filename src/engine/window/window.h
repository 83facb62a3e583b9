#pragma once

#include "engine/render/texture.h"
#include "runtime/time_span.h"

#include <memory>

namespace Engine {

/// A window that can be resized, in which the picture keeps a phone's shape. It sets `Screen`, feeds `Input`,
/// pauses the frame loop while it is minimised, and asks it to quit when it is closed.
class Window {
public:
    /// Throws `IoError` when there is no display.
    explicit Window(const std::string& title);
    ~Window();

    /// Waits that long for the first, if there is none yet.
    void HandleEvents(TimeSpan wait = {});
    /// Draws nothing when the picture is as it was.
    void Present();
    /// The present frame, as this window draws it.
    Bitmap Capture();

private:
    struct Native;

    void HandleWindowEvent(int kind);
    void FitScreen();
    void ShareTypingState();
    void ReadClipboard();

    std::unique_ptr<Native> native;
    std::optional<uint64_t> presentedVersion;
    std::string sharedClipboard;
};

} // namespace Engine
